import { addDays } from 'date-fns';

/** The same time on the next day, by the clock of this device: what happened on the day lies before it. */
export const exclusiveEndOfLocalDate = (startOfDay: string | Date) => addDays(startOfDay, 1).toISOString();
