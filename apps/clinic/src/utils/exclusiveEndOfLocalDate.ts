import { addDays, startOfDay } from 'date-fns';

/** The instant at which the next day begins here: midnight, or an hour later where a clock change skips that. */
export const exclusiveEndOfLocalDate = (beginOfDay: string | Date) => startOfDay(addDays(beginOfDay, 1)).toISOString();
