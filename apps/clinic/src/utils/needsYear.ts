import { differenceInMonths, isSameYear } from 'date-fns';

/**
 * Whether a day is unclear without its year. Within half a year on either side, no second day has the same name. Yet in
 * December, "١٥ أيار" is read as that of this year, so a day of another year goes without it only where it is close:
 * "٢ كانون الثاني".
 */
export const needsYear = (day: Date | number, now: Date | number): boolean =>
  Math.abs(differenceInMonths(day, now)) >= (isSameYear(day, now) ? 6 : 3);
