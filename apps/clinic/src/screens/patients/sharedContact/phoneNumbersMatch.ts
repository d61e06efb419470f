import { toWesternDigits } from '@quorvelane/domain/arabic';

/** Numbers that are longer have a calling code; what is left of them then is the same in every way of writing. */
const LONGEST_NATIONAL = 10;
const COMPARED_DIGITS = 9;
/** Shorter ones are numbers within one house or town: many others end like them. */
const SHORTEST_ENDING = 7;

/** What tells a number from others, however it is written. It is no number that can be called. */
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
