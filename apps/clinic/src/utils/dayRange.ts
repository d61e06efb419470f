import { startOfDay } from 'date-fns';
import { exclusiveEndOfLocalDate } from './exclusiveEndOfLocalDate';

/** The first and the last day of a filter, each as the local time at which it begins. */
export type DayRange = { from: Date | null; to: Date | null };

/** The instants between which a row must lie. Both days belong to the range, from their first moment to their last. */
export const dayRangeBounds = ({ from, to }: DayRange) => ({
  start: from && startOfDay(from).toISOString(),
  endExclusive: to && exclusiveEndOfLocalDate(to),
});
