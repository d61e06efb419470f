/*
 * Gathers the Intl formatters and the lists of names that pickers need for one locale and time
 * zone. The bundle is memoized, so asking again for a locale gives the same object instead of
 * building every formatter anew. Whether the clock has 12 or 24 hours is read once, and the time,
 * period and display formats all follow it.
 */
import { createDatePickerFormatters } from '#/library/locale/datePickerFormatters';
import { memoize } from '#/utils/memoize';
import { isTimeOnlyValue } from './calendarValues';
import { getWeekdayNames } from './monthGrid';

/** The formatters of a locale for the pickers whose values are plain records. */
export const dateTimePickerFormattersOf = memoize((locale: string, timeZone?: string) => {
  const { is24HourFormat, dayFormatter, yearFormatter, getPeriodText } = createDatePickerFormatters(locale, {
    timeZone,
  });
  // The time zone is spread in last, so it applies whatever the options hold.
  const dates = (options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(locale, { ...options, timeZone });
  const hour12 = !is24HourFormat;
  const time = { hour: 'numeric', minute: 'numeric', hour12 } as const;
  const monthFormatter = dates({ month: 'short' });
  return {
    weekDayFormatter: dates({ weekday: 'short' }),
    monthFormatter,
    yearFormatter,
    dayFormatter,
    hourCycles: (new Intl.Locale(locale) as { hourCycles?: readonly string[] }).hourCycles,
    is24HourFormat,
    periodFormatter: dates({ hour: 'numeric', hour12 }),
    // Any hour of the right half of the day would do: 14 stands for the afternoon and 10 for the
    // morning.
    getPeriodText: (isAfternoon: boolean) => (is24HourFormat ? undefined : getPeriodText(isAfternoon ? 14 : 10)),
    timeFormatter: dates(time),
    displayDateFormatter: dates({ year: 'numeric', month: '2-digit', day: '2-digit', ...time }),
    months: Array.from({ length: 12 }, (_, index) => ({
      name: monthFormatter.format(new Date(2024, index, 1, 12)),
      index,
    })),
    isTimeOnlyValue,
    weekDayNames: getWeekdayNames(locale, 'short'),
  };
});

export type DateTimePickerFormatters = ReturnType<typeof dateTimePickerFormattersOf>;
