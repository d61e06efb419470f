import { useMemo } from 'react';
import { formatRangeSafe } from '#/library/locale/formatRangeSafe';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatClockTimeCached, formatTimeOfDayPartsCached, minuteOfClock } from '#/library/locale/timeOfDayTexts';
import type { CalendarSearchRow } from './CalendarSearchRow';
import type { WhenTexts } from './searchRowModels';
import { searchRowWhen } from './searchRowWhen';

export const ALL_DAY_LABEL = 'كامل اليوم';

/** When an item is, as its row says it. */
export const useWhenTexts = (row: CalendarSearchRow): WhenTexts => {
  const { fullDateFormatter, hourMinuteFormatter } = useLocale();
  return useMemo(() => {
    const { start, end, isAllDay, firstDay, lastDay } = searchRowWhen(row);
    const isOneDay = firstDay.getTime() === lastDay.getTime();
    const time = () => (end ? formatRangeSafe(hourMinuteFormatter, start, end) : hourMinuteFormatter.format(start));
    return {
      dateText: isOneDay ? fullDateFormatter.format(firstDay) : formatRangeSafe(fullDateFormatter, firstDay, lastDay),
      timeText: isAllDay ? ALL_DAY_LABEL : time(),
    };
  }, [row, fullDateFormatter, hourMinuteFormatter]);
};

/** In half a line of a phone: the day, and when it begins, with the half of the day apart. */
export const useShortWhen = (row: CalendarSearchRow): { day: string; time?: string; half?: string } => {
  const { dayFormatter, dayMonthFormatter, regularFormatter, clockFormatter } = useLocale();
  return useMemo(() => {
    const { start, isAllDay, firstDay, lastDay } = searchRowWhen(row);
    const isThisYear = firstDay.getFullYear() === new Date().getFullYear();
    const dateOf = (date: Date) => (isThisYear ? dayMonthFormatter : regularFormatter).format(date);
    const isOneDay = firstDay.getTime() === lastDay.getTime();
    const day = isOneDay
      ? `${dayFormatter.format(firstDay)} ${dateOf(firstDay)}`
      : `${dateOf(firstDay)} – ${dateOf(lastDay)}`;
    if (isAllDay) return { day };
    const minute = minuteOfClock(start);
    const half = formatTimeOfDayPartsCached(clockFormatter, minute).find(({ type }) => type === 'dayPeriod');
    return { day, time: formatClockTimeCached(clockFormatter, minute), half: half && ` ${half.value}` };
  }, [row, dayFormatter, dayMonthFormatter, regularFormatter, clockFormatter]);
};
