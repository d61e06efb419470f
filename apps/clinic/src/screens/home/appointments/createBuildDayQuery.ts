import { endOfDay } from 'date-fns';
import { createBuildScheduleQuery } from './createBuildScheduleQuery';

/** The appointments of the day that begins with the instant `day`. */
export const createBuildDayQuery = (day: Date, organizationId: string) => {
  // A millisecond later, since the query includes touching appointments: one that ended at midnight is yesterday's.
  const start = new Date(day.getTime() + 1);
  return createBuildScheduleQuery(start, endOfDay(day), { include_canceled: false }, organizationId);
};
