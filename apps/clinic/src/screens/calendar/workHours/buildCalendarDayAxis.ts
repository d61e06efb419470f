/*
 * Chooses between an axis of consecutive days and one of open days only, and falls back to the
 * first wherever the second can't be built.
 */
import {
  contiguousDayAxis,
  type DayAxis,
  dayAxisModeForColumns,
  openDaysAxis,
  visibleColumnsWindow,
} from '../../../components/calendar/dayAxis';
import type { Weekday } from '../../../library/locale/getWeekStartsOn';

export type AxisWindow = {
  originDate: Date;
  numColumns: number;
  /** Whether days without a column count too. */
  columnsMeaning?: 'calendar-days' | 'visible-columns';
  /** Only these days get a column; null for all. Bit 0 stands for Sunday. */
  openMask: number | null;
  weekStartsOn: Weekday;
};

export const buildCalendarDayAxis = ({
  originDate,
  numColumns,
  columnsMeaning = 'calendar-days',
  openMask,
  weekStartsOn,
}: AxisWindow): DayAxis => {
  // Whole columns, at least one: 1.9 becomes 1, and so does 0.
  const columns = Math.max(1, Math.floor(numColumns));
  const plain = () => contiguousDayAxis(originDate, columns);
  if (openMask === null) return plain();
  const window =
    columnsMeaning === 'visible-columns'
      ? visibleColumnsWindow(columns, openMask)
      : { mode: dayAxisModeForColumns(columns), numColumns: columns };
  // `openDaysAxis` may return null or undefined; the calendar then shows all days instead of none.
  return openDaysAxis({ originDate, ...window, openMask, weekStartsOn }) ?? plain();
};
