import { useMemo } from 'react';
import { formatRangeSafe } from '../../../library/locale/formatRangeSafe';
import { useLocale } from '../../../library/locale/LocaleProvider';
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
