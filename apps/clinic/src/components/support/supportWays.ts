import { SUPPORT_EMAIL, SUPPORT_WHATSAPP } from '#/library/environment/buildSettings';

/** Stands where no way is set. */
export const WHOM_TO_ASK = 'عند أي سؤال أو مشكلة، يساعدك من يدير هذا التطبيق في عيادتك.';

/** The ways to contact the support, the quickest first. */
export const supportWays = [
  SUPPORT_WHATSAPP && {
    label: 'تواصل معنا عبر واتساب',
    address: `https://wa.me/${SUPPORT_WHATSAPP.replace(/\D/g, '')}`,
  },
  SUPPORT_EMAIL && { label: 'البريد الإلكتروني', address: `mailto:${SUPPORT_EMAIL}` },
].filter((way) => way !== '');
