import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { nonWorkingRowRanges, type RowRange } from '#/records/schedules/nonWorkingRowRanges';
import { nightEndOf, type WorkScheduleState } from './workSchedule';

/** The place in the grid at which a working period begins or ends. */
export type BoundaryMarker = {
  /** The row at whose upper edge the marker is. A time within a row counts for the next one. */
  row: number;
  kind: 'day-start' | 'period-end' | 'period-start' | 'day-end';
  /** The number of the period in its day, from 1. */
  period: number;
};

/** The data for the background of a weekday. */
export type DayProfile = {
  /** At most one marker for each row. */
  boundaries: readonly BoundaryMarker[];
  nonWorkingRanges: readonly RowRange[];
};

export const dayBoundaryMarkers = (
  schedule: WorkScheduleState,
  weekday: number,
  rowCount: number,
): BoundaryMarker[] => {
  const nightEnd = nightEndOf(schedule, weekday);
  const periods = (schedule.byDay[weekday] ?? []).slice(nightEnd > 0 ? 1 : 0);
  const rowOf = (minute: number) => Math.ceil((minute * rowCount) / MINUTES_OF_DAY);
  return [
    // The evening before ends here, which is no beginning of this day.
    ...(nightEnd > 0 ? [{ row: rowOf(nightEnd), kind: 'day-end', period: 1 } as const] : []),
    ...periods.flatMap(({ start, end }, index): BoundaryMarker[] => [
      { row: rowOf(start), kind: index === 0 ? 'day-start' : 'period-start', period: index + 1 },
      { row: rowOf(end), kind: index === periods.length - 1 ? 'day-end' : 'period-end', period: index + 1 },
    ]),
  ].filter(({ row }) => row < rowCount);
};

const buildDayProfile = (schedule: WorkScheduleState, weekday: number, rowCount: number): DayProfile => {
  const byRow = new Map<number, BoundaryMarker>();
  for (const marker of dayBoundaryMarkers(schedule, weekday, rowCount)) {
    if (!byRow.has(marker.row)) byRow.set(marker.row, marker);
  }
  const { hasSchedule, byDay } = schedule;
  return {
    boundaries: [...byRow.values()],
    nonWorkingRanges: hasSchedule ? nonWorkingRowRanges(byDay[weekday] ?? [], rowCount) : [],
  };
};

const profiles = new WeakMap<WorkScheduleState, Map<string, DayProfile>>();

/** Cached: the same object for all columns of a weekday, as long as the hours are the same. */
export const getDayProfile = (schedule: WorkScheduleState, weekday: number, rowCount: number): DayProfile => {
  const known = profiles.get(schedule) ?? new Map<string, DayProfile>();
  profiles.set(schedule, known);
  const key = `${weekday} ${rowCount}`;
  const profile = known.get(key) ?? buildDayProfile(schedule, weekday, rowCount);
  known.set(key, profile);
  return profile;
};
