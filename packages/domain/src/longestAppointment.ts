/** Nothing that takes place at a time of day is longer: what began earlier is over. */
export const LONGEST_APPOINTMENT_MS = 24 * 60 * 60 * 1000;
