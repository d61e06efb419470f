import { differenceInCalendarDays } from 'date-fns';
import type { DayAxis } from '#/components/calendar/dayAxis';
import {
  absoluteMinute,
  type DayTimeRange,
  firstDayOf,
  lastDayOf,
  MINUTES_OF_DAY,
} from '#/components/calendar/dayTime';

/** Consecutive hidden days between two columns. */
export type HiddenDayGap = {
  /** The days, counted from the first covered one. */
  dayOffsets: readonly number[];
  /** The column after the gap; `numColumns` if the gap is at the end of the grid. */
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

/** Runs of non-working columns, by their first column and the next one after them. In `openMask`, bit 0 is Sunday. */
export const offDayRuns = ({ dates }: DayAxis, openMask: number): { edges: [number, number] }[] => {
  const isOff = dates.map((date) => !(openMask & (1 << date.getDay())));
  return isOff.flatMap((off, column) => {
    if (!off || isOff[column - 1]) return [];
    const next = isOff.indexOf(false, column);
    return [{ edges: [column, next < 0 ? dates.length : next] }];
  });
};

export type VisibleTimeRange = { startMinute: number; endMinute: number };

/** Whether a range reaches into the hidden hours above and below the visible ones. */
export const hiddenOffHoursSides = (range: DayTimeRange, { startMinute, endMinute }: VisibleTimeRange) => {
  const [first, last] = [firstDayOf(range), lastDayOf(range)];
  const start = absoluteMinute(range.start) - first * MINUTES_OF_DAY;
  const end = absoluteMinute(range.end) - last * MINUTES_OF_DAY;
  return {
    above: last > first || start < startMinute,
    below: last > first || start >= endMinute || end > endMinute,
  };
};
