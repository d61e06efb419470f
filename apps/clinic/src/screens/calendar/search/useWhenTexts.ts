/*
 * Turns a search result's row into texts for its day and time. Both hooks split the row with
 * `searchRowWhen`, write its days through `daysText` and memoize on the row and the locale's
 * formatters. They differ in the time: one gives a single text that includes the end, the other
 * the start alone, cut into parts.
 */
import { useMemo } from 'react';
import { formatRangeSafe } from '#/library/locale/formatRangeSafe';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatClockTimeCached, formatTimeOfDayPartsCached, minuteOfClock } from '#/library/locale/timeOfDayTexts';
import { useShortDate } from '#/library/locale/useShortDate';
import type { CalendarSearchRow } from './CalendarSearchRow';
import type { WhenTexts } from './searchRowModels';
import { searchRowWhen } from './searchRowWhen';

export const ALL_DAY_LABEL = 'كامل اليوم';

type Days = Pick<ReturnType<typeof searchRowWhen>, 'firstDay' | 'lastDay'>;

/**
 * Compared by `getTime`, since `===` on two `Date` objects compares identity. Only a single day
 * gets its weekday.
 */
const daysText = ({ firstDay, lastDay }: Days, shortDate: ReturnType<typeof useShortDate>) =>
  firstDay.getTime() === lastDay.getTime()
    ? shortDate(firstDay, { withWeekday: true })
    : `${shortDate(firstDay)} – ${shortDate(lastDay)}`;

/** The date and time of a result as texts. */
export const useWhenTexts = (row: CalendarSearchRow): WhenTexts => {
  const { hourMinuteFormatter } = useLocale();
  const shortDate = useShortDate();
  return useMemo(() => {
    const { start, end, isAllDay, ...days } = searchRowWhen(row);
    // A function, so that an all-day row never reaches the formatters. Without an end, the start
    // stands alone.
    const time = () => (end ? formatRangeSafe(hourMinuteFormatter, start, end) : hourMinuteFormatter.format(start));
    return {
      dateText: daysText(days, shortDate),
      timeText: isAllDay ? ALL_DAY_LABEL : time(),
    };
  }, [row, shortDate, hourMinuteFormatter]);
};

/** Short texts for phones: the day, the start time, and "am" or "pm" separately. */
export const useShortWhen = (row: CalendarSearchRow): { day: string; time?: string; half?: string } => {
  const { clockFormatter } = useLocale();
  const shortDate = useShortDate();
  return useMemo(() => {
    const { start, isAllDay, ...days } = searchRowWhen(row);
    const day = daysText(days, shortDate);
    if (isAllDay) return { day };
    const minute = minuteOfClock(start);
    // Without a `dayPeriod` part, as on a 24-hour clock, `half` stays undefined.
    const half = formatTimeOfDayPartsCached(clockFormatter, minute).find(({ type }) => type === 'dayPeriod');
    return { day, time: formatClockTimeCached(clockFormatter, minute), half: half && ` ${half.value}` };
  }, [row, shortDate, clockFormatter]);
};
