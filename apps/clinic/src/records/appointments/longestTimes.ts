const DAY_MS = 86_400_000;

/** Nothing that takes place at a time of day is longer: what began earlier is over. */
export const LONGEST_APPOINTMENT_MS = DAY_MS;
/** Conferences and holidays in somebody's own calendar. */
export const LONGEST_EVENT_MS = 60 * DAY_MS;
