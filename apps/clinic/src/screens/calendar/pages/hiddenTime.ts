import { differenceInCalendarDays } from 'date-fns';
import type { DayAxis } from '#/components/calendar/dayAxis';
import {
  absoluteMinute,
  type DayTimeRange,
  firstDayOf,
  lastDayOf,
  MINUTES_OF_DAY,
} from '#/components/calendar/dayTime';

/** The days between two columns that have none. */
export type HiddenDayGap = {
  /** Counted from the first covered day. */
  dayOffsets: readonly number[];
  /** The column that begins where they are missing; the one after the last is the end of the grid. */
  beforeColumn: number;
};

export const hiddenDayGaps = (axis: DayAxis): HiddenDayGap[] => {
  const gaps = new Map<number, number[]>();
  let beforeColumn = 0;
  const lastDay = axis.hidesDays ? differenceInCalendarDays(axis.rangeEnd, axis.rangeStart) : -1;
  for (let day = 0; day <= lastDay; day++) {
    if (axis.columnForDayOffset(day) === null) gaps.set(beforeColumn, [...(gaps.get(beforeColumn) ?? []), day]);
    else beforeColumn++;
  }
  return [...gaps].map(([column, dayOffsets]) => ({ dayOffsets, beforeColumn: column }));
};

/** Where stretches of days begin and end on which nobody works; bit 0 of the open days stands for Sunday. */
export const offDayRuns = ({ dates }: DayAxis, openMask: number): { edges: [number, number] }[] => {
  const isOff = dates.map((date) => !(openMask & (1 << date.getDay())));
  return isOff.flatMap((off, column) => {
    if (!off || isOff[column - 1]) return [];
    const next = isOff.indexOf(false, column);
    return [{ edges: [column, next < 0 ? dates.length : next] }];
  });
};

export type VisibleTimeRange = { startMinute: number; endMinute: number };

/** Whether something reaches into the hours that are left out before the shown ones, and after them. */
export const hiddenOffHoursSides = (range: DayTimeRange, { startMinute, endMinute }: VisibleTimeRange) => {
  const [first, last] = [firstDayOf(range), lastDayOf(range)];
  const start = absoluteMinute(range.start) - first * MINUTES_OF_DAY;
  const end = absoluteMinute(range.end) - last * MINUTES_OF_DAY;
  return {
    above: last > first || start < startMinute,
    below: last > first || start >= endMinute || end > endMinute,
  };
};
