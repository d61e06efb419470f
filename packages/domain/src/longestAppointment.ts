import { DAY_MS } from './durations.ts';

/** Nothing that takes place at a time of day is longer: what began earlier is over. */
export const LONGEST_APPOINTMENT_MS = DAY_MS;
