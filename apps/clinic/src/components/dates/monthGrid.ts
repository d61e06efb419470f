import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { type PlainDate, Temporal } from '#/utils/plainDates';

const weekdayOf = (date: PlainDate) => date.dayOfWeek % 7;

/** The seven days in their order, from the week's first on. */
export const getWeekdayNames = (locale: string, width: 'narrow' | 'short', weekStartsOn: Weekday = 0) => {
  const formatter = new Intl.DateTimeFormat(locale, { weekday: width });
  // The 1st of March 2026 is a Sunday.
  return Array.from({ length: 7 }, (_, index) => formatter.format(new Date(2026, 2, 1 + index + weekStartsOn, 12)));
};

export const getDaysInMonth = (firstDay: PlainDate) => firstDay.daysInMonth;

/** The column of the month's first day: how many days of that week belong to the month before. */
export const getMonthStartWeekday = (firstDay: PlainDate, weekStartsOn: Weekday = 0) =>
  (weekdayOf(firstDay) - weekStartsOn + 7) % 7;

export const getMonthNames = (locale: string) => {
  const formatter = new Intl.DateTimeFormat(locale, { month: 'long' });
  return Array.from({ length: 12 }, (_, index) => ({
    name: formatter.format(new Date(2026, index, 1, 12)),
    index: index + 1,
  }));
};

/** The month's days in weeks; null where a week reaches beyond it. */
export const getMonthWeeks = (year: number, month: number, weekStartsOn: Weekday = 0): (PlainDate | null)[][] => {
  const first = Temporal.PlainDate.from({ year, month, day: 1 });
  const blanks = getMonthStartWeekday(first, weekStartsOn);
  const count = getDaysInMonth(first);
  return Array.from({ length: Math.ceil((blanks + count) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, column) => {
      const day = week * 7 + column - blanks + 1;
      return day >= 1 && day <= count ? first.with({ day }) : null;
    }),
  );
};
