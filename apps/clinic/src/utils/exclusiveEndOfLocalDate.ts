import { addDays, startOfDay } from 'date-fns';

/** The midnight with which a day ends here. Where the clock skips the first hour of the day, it begins later than it. */
export const exclusiveEndOfLocalDate = (beginOfDay: string | Date) => startOfDay(addDays(beginOfDay, 1)).toISOString();
