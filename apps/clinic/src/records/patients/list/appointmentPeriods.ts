import type { Weekday } from '#/library/locale/getWeekStartsOn';
import type { PatientFilters } from './patientFilters';

/** Instants; the end is exclusive. */
export type Period = { start: string; end: string };

/** The period of the filter by appointments, in local time. */
export const getAppointmentDateRange = (
  { today, thisWeek, nextWeek }: PatientFilters,
  weekStartsOn: Weekday,
  now = new Date(),
): Period | undefined => {
  // Counts calendar days, because a day may have 23 or 25 hours.
  const dayFromToday = (days: number) =>
    new Date(now.getFullYear(), now.getMonth(), now.getDate() + days).toISOString();
  const weekStart = -((now.getDay() - weekStartsOn + 7) % 7);
  if (today) return { start: dayFromToday(0), end: dayFromToday(1) };
  if (thisWeek) return { start: dayFromToday(weekStart), end: dayFromToday(weekStart + 7) };
  if (nextWeek) return { start: dayFromToday(weekStart + 7), end: dayFromToday(weekStart + 14) };
  return undefined;
};
