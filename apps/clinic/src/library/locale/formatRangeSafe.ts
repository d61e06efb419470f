const EN_DASH = '\u2013';

/** From one time to another. Some phones can't write ranges by themselves. */
export const formatRangeSafe = (formatter: Intl.DateTimeFormat, start: Date, end: Date): string => {
  if (formatter.formatRange) return formatter.formatRange(start, end);
  const [first, last] = [formatter.format(start), formatter.format(end)];
  return first === last ? first : `${first} ${EN_DASH} ${last}`;
};
