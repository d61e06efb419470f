import { toWesternDigits } from '@quorvelane/domain/arabic';
import { CALLING_CODES, isCountryCode } from '@quorvelane/domain/countries';

/**
 * The terms under which a phone number is found. Numbers are stored with their country, "+963944…", while
 * people type them as they dial them, "0944…".
 *
 *     phoneSearchTerms('٠٩٤٤', 'SY') // ['٠٩٤٤', '963944']
 */
export const phoneSearchTerms = (term: string, country: string | null | undefined): string[] => {
  const digits = toWesternDigits(term).replace(/[\s-]/g, '');
  const isDialled = /^0[1-9]\d*$/.test(digits);
  return isDialled && isCountryCode(country) ? [term, `${CALLING_CODES[country]}${digits.slice(1)}`] : [term];
};
