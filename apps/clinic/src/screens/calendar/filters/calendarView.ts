import { parseAsDateOnly } from '#/library/lists/urlState/parsers';
import type { UrlValues } from '#/library/lists/urlState/UrlParser';

/** Which days the calendar shows, as its address says it: a date under the name of the view that begins with it. */
export const calendarViewParsers = {
  day: parseAsDateOnly,
  week: parseAsDateOnly,
  month: parseAsDateOnly,
  custom: parseAsDateOnly,
};

/** The days that an address asks for, or null if it leaves them open. */
export const deriveCalendarConfig = ({ day, week, month, custom }: UrlValues<typeof calendarViewParsers>) => {
  if (day) return { numColumns: 1, originDate: day };
  const originDate = month ?? week ?? custom;
  return originDate && { numColumns: 7, originDate };
};
