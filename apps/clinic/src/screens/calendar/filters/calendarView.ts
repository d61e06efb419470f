import { parseAsDateOnly } from '#/library/lists/urlState/parsers';
import type { UrlValues } from '#/library/lists/urlState/UrlParser';

/** The address names the shown days by a view and the date with which that begins, as in `?week=2026-04-01`. */
export const calendarViewParsers = {
  day: parseAsDateOnly,
  week: parseAsDateOnly,
  month: parseAsDateOnly,
  custom: parseAsDateOnly,
};

/** The days that an address requests; null if it names none. */
export const deriveCalendarConfig = ({ day, week, month, custom }: UrlValues<typeof calendarViewParsers>) => {
  if (day) return { numColumns: 1, originDate: day };
  const originDate = month ?? week ?? custom;
  return originDate && { numColumns: 7, originDate };
};
