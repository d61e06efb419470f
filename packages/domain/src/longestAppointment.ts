import { DAY_MS } from './durations.ts';

/** No appointment or other event with a time of day is longer: what began earlier than this is over. */
export const LONGEST_APPOINTMENT_MS = DAY_MS;
