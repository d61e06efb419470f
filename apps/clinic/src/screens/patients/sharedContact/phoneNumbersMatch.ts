import { toWesternDigits } from '@quorvelane/domain/arabic';

/** Longer numbers have a calling code, which can be written in several ways: only their last digits are compared. */
const LONGEST_NATIONAL = 10;
const COMPARED_DIGITS = 9;
/** Shorter numbers, as extensions and short local ones, must be equal: many others end with the same digits. */
const SHORTEST_ENDING = 7;

/** A key that is the same for every way of writing a number. It can't be dialled. */
export const normalizePhoneNumber = (text: string): string => {
  const key = toWesternDigits(text)
    .replace(/[^\d+]/g, '')
    .replace(/^\+/, '');
  return key.length > LONGEST_NATIONAL ? key.slice(-COMPARED_DIGITS) : key;
};

/** Whether two texts are the same number, as "0944 123 456" and "+963944123456" are. */
export const phoneNumbersMatch = (a: string, b: string): boolean => {
  const [shorter = '', longer = ''] = [normalizePhoneNumber(a), normalizePhoneNumber(b)].sort(
    (one, other) => one.length - other.length,
  );
  if (shorter === '') return false;
  return shorter === longer || (shorter.length >= SHORTEST_ENDING && longer.endsWith(shorter));
};

/** For SQL's LIKE: it fits every text with western digits that matches the number, and few others. */
export const matchingNumbersPattern = (text: string): string => {
  const ending = normalizePhoneNumber(text).replaceAll('+', '').slice(-SHORTEST_ENDING);
  return `%${[...ending].join('%')}%`;
};
