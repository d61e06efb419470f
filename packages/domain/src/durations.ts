export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;
/** Not always a day of the calendar: those on which clocks change are an hour longer or shorter. */
export const DAY_MS = 24 * HOUR_MS;
export const WEEK_MS = 7 * DAY_MS;

export const DAY_SECONDS = DAY_MS / 1000;
