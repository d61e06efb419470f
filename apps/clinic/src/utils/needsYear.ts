import { differenceInMonths } from 'date-fns';

/**
 * Whether a day is unclear without its year. Within half a year on either side, no second day has the same name:
 * "٢ آذار" is read as the nearest one, also at the turn of the year.
 */
export const needsYear = (day: Date | number, now: Date | number): boolean =>
  Math.abs(differenceInMonths(day, now)) >= 6;
