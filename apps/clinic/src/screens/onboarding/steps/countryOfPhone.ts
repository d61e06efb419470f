import { parsePhoneNumberOrThrow } from '@quorvelane/phone/phoneNumbers';

/** The sign-in service stores numbers without their plus. */
export const countryOfPhone = (phone: string | null | undefined): string | null => {
  if (!phone) return null;
  try {
    return parsePhoneNumberOrThrow(phone.startsWith('+') ? phone : `+${phone}`).country ?? null;
  } catch {
    return null;
  }
};
