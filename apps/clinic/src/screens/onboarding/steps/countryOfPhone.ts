import { parsePhoneNumberOrThrow } from '@quorvelane/phone/phoneNumbers';

/** The country of an account's phone number, which the sign-in service stores without its plus sign. */
export const countryOfPhone = (phone: string | null | undefined): string | null => {
  if (!phone) return null;
  try {
    return parsePhoneNumberOrThrow(phone.startsWith('+') ? phone : `+${phone}`).country ?? null;
  } catch {
    return null;
  }
};
