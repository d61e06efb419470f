import { detectCountryFromPhone, normalizePhoneToE164 } from '@quorvelane/phone/phoneNumbers';
import { askForPhoneNumber } from '#/device/phoneNumberHint';
import { inferPhone } from './inferPhone';

export type PhoneHintResult = {
  phoneNumber: string;
  countryCode: string;
  /** Whether the number itself told its country, or the device's settings. */
  countrySource: 'hint' | 'inferred';
};

/** Lets the user pick one of the phone's own numbers; null where none is picked, or it can't be read. */
export const tryPhoneNumberHintAutofill = async (): Promise<PhoneHintResult | null> => {
  const picked = await askForPhoneNumber();
  if (!picked) return null;
  const isInternational = picked.startsWith('+');
  const guess = inferPhone().countryCode;
  const countryCode = detectCountryFromPhone(picked, isInternational ? undefined : guess);
  if (!countryCode)
    return isInternational ? { phoneNumber: picked, countryCode: guess, countrySource: 'inferred' } : null;
  try {
    const phoneNumber = normalizePhoneToE164(picked, countryCode);
    return { phoneNumber, countryCode, countrySource: isInternational ? 'hint' : 'inferred' };
  } catch {
    return null;
  }
};
