import { SUPPORT_EMAIL, SUPPORT_WHATSAPP } from '#/library/environment/buildSettings';

/** The ways to contact the support, the quickest first. */
export const supportWays = [
  SUPPORT_WHATSAPP && {
    label: 'تواصل معنا عبر واتساب',
    address: `https://wa.me/${SUPPORT_WHATSAPP.replace(/\D/g, '')}`,
  },
  SUPPORT_EMAIL && { label: 'البريد الإلكتروني', address: `mailto:${SUPPORT_EMAIL}` },
].filter((way) => way !== '');
