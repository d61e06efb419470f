import { toWesternDigits } from '@quorvelane/domain/arabic';
import { CALLING_CODES, isCountryCode } from '@quorvelane/domain/countries';

/** Digits with whatever stands between and around them, also unseen when they are copied. */
const PHONE_NUMBER = /^[\d\s+().\p{Cf}-]+$/u;

/**
 * The terms under which a phone number is found. Numbers are stored with their country and in one piece,
 * "+963944…", while people type them as they dial them, "0944…" or "00963944…", or copy them with blanks.
 *
 *     phoneSearchTerms('٠٩٤٤', 'SY') // ['٠٩٤٤', '963944']
 */
export const phoneSearchTerms = (term: string, country: string | null | undefined): string[] => {
  const typed = toWesternDigits(term);
  if (!PHONE_NUMBER.test(typed)) return [term];
  const digits = typed.replace(/\D/g, '');
  const isDialled = /^0[1-9]/.test(digits) && isCountryCode(country);
  const stored = isDialled ? `${CALLING_CODES[country]}${digits.slice(1)}` : digits.replace(/^00/, '');
  return stored && stored !== term ? [term, stored] : [term];
};
