import { toWesternDigits } from '@quorvelane/domain/arabic';
import { CALLING_CODES, isCountryCode } from '@quorvelane/domain/countries';

/** Digits with the separators of phone numbers, and invisible characters that are copied along. */
export const PHONE_NUMBER = /^[\d\s+().\p{Cf}-]+$/u;

/** Fewer digits without a leading zero are rather a file number, or the beginning of a number from abroad. */
const NATIONAL_DIGITS = 6;

/**
 * Whether a number in western digits is a phone's, as far as it is typed, and not a file's: papers write 0123 for the file
 * with number 123, while mobiles begin with 05, 06, 07 or 09.
 */
export const isPhoneNumberLike = (number: string): boolean =>
  PHONE_NUMBER.test(number) && (/\+|^\D*0[5-79]/.test(number) || number.replace(/\D/g, '').length >= NATIONAL_DIGITS);

/** Numbers within a text, with their separators. Neighbouring numbers count as one. */
const NUMBERS = /(?<=^|\s)[\d+(][\d\s+().\p{Cf}-]*(?=$|\s)/gu;

/** A number as it was typed, as it is stored, and with the country when that is missing. */
const termsOfNumber = (typed: string, country: string | null | undefined): string[] => {
  const digits = typed.replace(/\D/g, '');
  const callingCode = isCountryCode(country) ? CALLING_CODES[country] : undefined;
  const abroad = digits.replace(/^00/, '');
  let stored = abroad;
  if (callingCode && /^0[1-9]/.test(digits)) stored = `${callingCode}${digits.slice(1)}`;
  // Many keep the zero behind the calling code, as in "+963 (0)944".
  else if (/^\D*(?:\+|00)/.test(typed) && abroad.startsWith(`${callingCode}0`)) {
    stored = `${callingCode}${abroad.slice(`${callingCode}0`.length)}`;
  }
  const isNational = /^[1-9]/.test(digits) && digits.length >= NATIONAL_DIGITS && !typed.includes('+');
  const terms = [stored];
  if (callingCode && isNational && !digits.startsWith(`${callingCode}`)) terms.push(`${callingCode}${digits}`);
  return terms.filter(Boolean);
};

/**
 * The terms under which a phone number is found, also beside a name. Numbers are stored with their country and in one
 * piece, "+963944…", while people type them as they dial them, "0944…" or "00963944…", leave the zero out, or copy them
 * with blanks.
 *
 *     phoneSearchTerms('٠٩٤٤', 'SY') // ['٠٩٤٤', '963944']
 *     phoneSearchTerms('هدى 0944 123', 'SY') // ['هدى 0944 123', 'هدى 963944 123', 'هدى 963944123']
 */
export const phoneSearchTerms = (term: string, country: string | null | undefined): string[] => {
  const typed = toWesternDigits(term);
  if (PHONE_NUMBER.test(typed)) return [...new Set([term, ...termsOfNumber(typed, country)])];
  // Nearly all numbers begin with 0 and one more digit: the rest is still to be typed.
  const replacing = (place: number) => (number: string) =>
    /^0\d?$/.test(number) ? '' : (termsOfNumber(number, country).at(place) ?? number);
  const storedOf = replacing(0);
  // Two numbers may be a file's and a phone's, or one that was copied with blanks.
  const apart = typed.replace(/\S+/g, (word) => (PHONE_NUMBER.test(word) ? storedOf(word) : word));
  const joined = typed.replace(NUMBERS, replacing(-1));
  return apart === typed && joined === typed ? [term] : [...new Set([term, apart, joined])];
};
