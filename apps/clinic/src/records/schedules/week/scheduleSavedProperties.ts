/*
 * Reduces a subject's week to figures: three periods on two open days mean that some day has a
 * split shift.
 */
import type { ScheduleSubject } from './scheduleWeek';
import { weekToRows } from './weekRows';

/** The properties of the event "schedule:saved". */
export const scheduleSavedProperties = (subject: ScheduleSubject) => {
  const periods = weekToRows(subject);
  const openDays = new Set(periods.map(({ day_of_week }) => day_of_week)).size;
  return {
    scope: subject.memberId ? 'member' : 'organization',
    openDays,
    hasSplitShift: periods.length > openDays,
  };
};
