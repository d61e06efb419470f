import { startOfWeek } from 'date-fns';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { contiguousDayAxis, type DayAxis, dayAxisModeForColumns, openDaysAxis, visibleColumnsWindow } from './dayAxis';

export type AxisOptions = {
  numColumns: number;
  /** Whether `numColumns` also counts the closed days, which get no column. */
  columnsMeaning?: 'calendar-days' | 'visible-columns';
  /** Only these days get a column; null for all. Bit 0 stands for Sunday. */
  openMask: number | null;
  weekStartsOn: Weekday;
};

const buildAxis = (
  originDate: Date,
  { numColumns, columnsMeaning = 'calendar-days', openMask, weekStartsOn }: AxisOptions,
): DayAxis => {
  const columns = Math.max(1, Math.floor(numColumns));
  const isInWeeks = dayAxisModeForColumns(columns) === 'weeks';
  const plain = () => contiguousDayAxis(isInWeeks ? startOfWeek(originDate, { weekStartsOn }) : originDate, columns);
  if (openMask === null) return plain();
  const window =
    columnsMeaning === 'visible-columns'
      ? visibleColumnsWindow(columns, openMask)
      : { mode: dayAxisModeForColumns(columns), numColumns: columns };
  return openDaysAxis({ originDate, ...window, openMask, weekStartsOn }) ?? plain();
};

/**
 * Returns a function from a date to the days of its page: whole weeks where they fill the columns. It returns the same
 * object for the same days, so that a page that is swiped to isn't rendered again.
 */
export const createAxisAt = (options: AxisOptions) => {
  const axes = new Map<number, DayAxis>();
  return (date: Date): DayAxis => {
    const built = buildAxis(date, options);
    const key = built.rangeStart.getTime();
    const axis = axes.get(key) ?? built;
    axes.set(key, axis);
    return axis;
  };
};
