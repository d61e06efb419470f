import type { ScheduleSubject } from './scheduleWeek';
import { weekToRows } from './weekRows';

/** What the event "schedule:saved" says of saved hours. */
export const scheduleSavedProperties = (subject: ScheduleSubject) => {
  const periods = weekToRows(subject);
  const openDays = new Set(periods.map(({ day_of_week }) => day_of_week)).size;
  return {
    scope: subject.memberId ? 'member' : 'organization',
    openDays,
    hasSplitShift: periods.length > openDays,
  };
};
