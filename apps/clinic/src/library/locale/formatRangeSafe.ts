const EN_DASH = '\u2013';
const RIGHT_TO_LEFT_MARK = '\u200f';
const LETTER = /\p{L}/u;

const writeRange = (formatter: Intl.DateTimeFormat, start: Date | number, end: Date | number) => {
  // Some phones can't write ranges by themselves.
  if (formatter.formatRange) return formatter.formatRange(start, end);
  const [first, last] = [formatter.format(start), formatter.format(end)];
  return first === last ? first : `${first} ${EN_DASH} ${last}`;
};

/** Without a letter, Western digits would stand from left to right, the end of a range before its start. */
export const fromRightToLeft = (range: string) => (LETTER.test(range) ? range : RIGHT_TO_LEFT_MARK + range);

/** A range of dates or times, which runs from right to left. */
export const formatRangeSafe = (formatter: Intl.DateTimeFormat, start: Date | number, end: Date | number): string =>
  fromRightToLeft(writeRange(formatter, start, end));
