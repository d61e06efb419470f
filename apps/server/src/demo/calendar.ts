const DAY_MS = 86_400_000;
/** Damascus keeps one time all year. */
const OFFSET = '+03:00';
const OFFSET_MS = 3 * 3_600_000;

/** The clinic's days, counted from today: yesterday is -1. */
export const makeCalendar = (now: Date) => {
  const dateOf = (day: number) => new Date(now.getTime() + OFFSET_MS + day * DAY_MS).toISOString().slice(0, 10);
  return {
    now: now.toISOString(),
    dateOf,
    /** The instant of a wall-clock time there, minutes counted from midnight. */
    at: (day: number, minutes: number) => {
      const midnight = Date.parse(`${dateOf(day)}T00:00:00${OFFSET}`);
      return new Date(midnight + minutes * 60_000).toISOString();
    },
    /** 0 is Sunday, 5 the weekly day of rest. */
    weekday: (day: number) => new Date(`${dateOf(day)}T12:00:00Z`).getUTCDay(),
  };
};

export type Calendar = ReturnType<typeof makeCalendar>;

export const FRIDAY = 5;
