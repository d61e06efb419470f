import { startOfDay } from 'date-fns';
import { exclusiveEndOfLocalDate } from './exclusiveEndOfLocalDate';

/** The days that an account is narrowed to, each as the local time at which it begins. */
export type DayRange = { from: Date | null; to: Date | null };

/** The instants between which a row must lie: both days belong to the range whole. */
export const dayRangeBounds = ({ from, to }: DayRange) => ({
  start: from && startOfDay(from).toISOString(),
  endExclusive: to && exclusiveEndOfLocalDate(to),
});
