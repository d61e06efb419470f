import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { WeeklyHours } from '#/records/schedules/weeklyHours';
import { readWorkPeriods, WEEKDAY_NAMES, type WorkPeriod } from '#/records/schedules/workPeriods';

export type WorkScheduleState = {
  /** False without any working hours: then all time counts as working time. */
  hasSchedule: boolean;
  /** The sorted periods of each weekday, from Sunday. They may overlap; a day without any is closed. */
  byDay: readonly (readonly WorkPeriod[])[];
};

export const NO_SCHEDULE: WorkScheduleState = { hasSchedule: false, byDay: [] };

export const ALL_DAYS_OPEN = 127;

const weekOf = (periodsOn: (weekday: number) => WorkPeriod[]): WorkScheduleState => ({
  hasSchedule: true,
  byDay: WEEKDAY_NAMES.map((_, weekday) => periodsOn(weekday).sort((one, other) => one.start - other.start)),
});

export const buildWorkScheduleState = (hours: readonly WeeklyHours[]): WorkScheduleState => {
  if (hours.length === 0) return NO_SCHEDULE;
  const periods = readWorkPeriods(hours);
  return weekOf((day) => periods.filter(({ weekday }) => weekday === day).map(({ start, end }) => ({ start, end })));
};

/** A member's working hours while the clinic is open. A member without hours of their own works whenever it is open. */
export const intersectWithMember = (clinic: WorkScheduleState, member: WorkScheduleState): WorkScheduleState => {
  if (!member.hasSchedule) return clinic;
  if (!clinic.hasSchedule) return member;
  return weekOf((weekday) =>
    (clinic.byDay[weekday] ?? []).flatMap((open) =>
      (member.byDay[weekday] ?? [])
        .map((own) => ({ start: Math.max(open.start, own.start), end: Math.min(open.end, own.end) }))
        .filter(({ start, end }) => end > start),
    ),
  );
};

/** The open days as a bit mask; bit 0 stands for Sunday. */
export const openDayMaskFromSchedule = ({ hasSchedule, byDay }: WorkScheduleState) =>
  hasSchedule
    ? byDay.reduce((mask, periods, weekday) => mask | (periods.length > 0 ? 1 << weekday : 0), 0)
    : ALL_DAYS_OPEN;

/** Until which minute of a weekday the work of the evening before goes on; 0 if it ended by midnight. */
export const nightEndOf = ({ byDay }: WorkScheduleState, weekday: number): number => {
  const first = byDay[weekday]?.[0];
  const evening = byDay[(weekday + 6) % 7];
  return first?.start === 0 && evening?.some(({ end }) => end === MINUTES_OF_DAY) ? first.end : 0;
};
