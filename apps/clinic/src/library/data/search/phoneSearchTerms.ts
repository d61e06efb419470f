import { toWesternDigits } from '@quorvelane/domain/arabic';
import { CALLING_CODES, isCountryCode } from '@quorvelane/domain/countries';

/** Digits with whatever stands between and around them, also unseen when they are copied. */
const PHONE_NUMBER = /^[\d\s+().\p{Cf}-]+$/u;

/** Fewer digits without a leading zero are rather a file number, or the beginning of a number from abroad. */
const NATIONAL_DIGITS = 6;

/**
 * The terms under which a phone number is found. Numbers are stored with their country and in one piece,
 * "+963944…", while people type them as they dial them, "0944…" or "00963944…", leave the zero out, or copy them
 * with blanks.
 *
 *     phoneSearchTerms('٠٩٤٤', 'SY') // ['٠٩٤٤', '963944']
 */
export const phoneSearchTerms = (term: string, country: string | null | undefined): string[] => {
  const typed = toWesternDigits(term);
  if (!PHONE_NUMBER.test(typed)) return [term];
  const digits = typed.replace(/\D/g, '');
  const callingCode = isCountryCode(country) ? CALLING_CODES[country] : undefined;
  const stored = callingCode && /^0[1-9]/.test(digits) ? `${callingCode}${digits.slice(1)}` : digits.replace(/^00/, '');
  const isNational = /^[1-9]/.test(digits) && digits.length >= NATIONAL_DIGITS && !typed.includes('+');
  const terms = [term, stored];
  if (callingCode && isNational && !digits.startsWith(`${callingCode}`)) terms.push(`${callingCode}${digits}`);
  return [...new Set(terms.filter(Boolean))];
};
