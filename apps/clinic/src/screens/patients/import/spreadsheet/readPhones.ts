import { toWesternDigits } from '@quorvelane/domain/arabic';
import { readPhoneNumbers } from '@quorvelane/phone/phoneNumbers';

/** With the calling code of another country, which every number has that is this long. */
const LEAST_INTERNATIONAL_LENGTH = 11;

/** The numbers in a part of a cell, whatever is written around them; Excel drops a "+" and zeros in front. */
export const readPhones = (text: string, country: string): string[] => {
  const digits = toWesternDigits(text)
    .replace(/[^\d+]+/g, ' ')
    .trim();
  const numbers = readPhoneNumbers(digits, country);
  return numbers.length > 0 || digits.length < LEAST_INTERNATIONAL_LENGTH || !/^\d+$/.test(digits)
    ? numbers
    : readPhoneNumbers(`+${digits}`, country);
};
