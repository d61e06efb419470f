import { type HourCycle, hour12Option } from './buildLocaleTag';

/** How the pickers write days, years and the halves of a day. */
export const createDatePickerFormatters = (
  locale: string,
  { hourCycle, timeZone }: { hourCycle?: HourCycle; timeZone?: string } = {},
) => {
  const hours = new Intl.DateTimeFormat(locale, {
    hour: 'numeric',
    ...hour12Option(hourCycle),
  });
  const periods = new Intl.DateTimeFormat(locale, { hour: 'numeric', hour12: true, timeZone: 'UTC' });
  return {
    dayFormatter: new Intl.DateTimeFormat(locale, { day: 'numeric', timeZone }),
    yearFormatter: new Intl.DateTimeFormat(locale, { year: 'numeric', timeZone }),
    monthYearFormatter: new Intl.DateTimeFormat(locale, { month: 'long', year: 'numeric', timeZone }),
    is24HourFormat: !hours.resolvedOptions().hour12,
    /** "ص" for an hour of the morning, "م" for one of the afternoon. */
    getPeriodText: (hour: number) =>
      periods.formatToParts(Date.UTC(2026, 0, 1, hour)).find(({ type }) => type === 'dayPeriod')?.value ?? '',
  };
};

export type DatePickerFormatters = ReturnType<typeof createDatePickerFormatters>;
