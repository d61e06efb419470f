import { toInternationalPhone } from '@quorvelane/phone/phoneNumbers';
import { required, type Validator, validateEmailOrMobilePhone } from '#/components/forms/validators';
import { DOMAIN } from '#/library/environment/environment';

export type Contact = { email: string } | { phone: string };

const isInSyria = DOMAIN === 'sy';

export const checkContact: Validator<string> = (text) =>
  required(text) ?? validateEmailOrMobilePhone(text ?? '', { requireCountryCode: !isInSyria });

/** Reads what was typed as an e-mail address or phone number. The Syrian service needs no country code. */
export const toContact = (text: string): Contact => {
  const typed = text.trim();
  if (/[a-z@]/i.test(typed)) return { email: typed };
  return { phone: isInSyria && !typed.includes('+') ? toInternationalPhone(typed, 'SY') : typed };
};

export const contactText = (contact: Contact) => ('email' in contact ? contact.email : contact.phone);
