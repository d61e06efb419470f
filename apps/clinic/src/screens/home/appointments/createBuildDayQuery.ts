import { endOfDay } from 'date-fns';
import { createBuildScheduleQuery } from './createBuildScheduleQuery';

/** Who comes on a day, given by its midnight. */
export const createBuildDayQuery = (day: Date, organizationId: string) => {
  // What ended at midnight was the day before.
  const start = new Date(day.getTime() + 1);
  return createBuildScheduleQuery(start, endOfDay(day), { include_canceled: false }, organizationId);
};
