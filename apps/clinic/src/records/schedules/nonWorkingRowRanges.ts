import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { WorkPeriod } from './workPeriods';

/** A run of rows; `to` is exclusive. */
export type RowRange = { from: number; to: number };

/** Of a day's rows, those that begin when nobody works. */
export const nonWorkingRowRanges = (periods: readonly WorkPeriod[], rowCount: number): RowRange[] => {
  const ranges: RowRange[] = [];
  for (let row = 0; row < rowCount; row++) {
    const minute = (row * MINUTES_OF_DAY) / rowCount;
    if (periods.some(({ start, end }) => start <= minute && minute < end)) continue;
    const last = ranges.at(-1);
    if (last?.to === row) last.to++;
    else ranges.push({ from: row, to: row + 1 });
  }
  return ranges;
};
