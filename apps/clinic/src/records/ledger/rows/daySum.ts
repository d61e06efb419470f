/** What came in on a day less what went out. */
export type DaySum = {
  total: number;
  currency: string;
  /** How many amounts are not in it, as none is known in its currency. */
  missing: number;
};

/** By day, as "2026-12-25". */
export type DaySums = ReadonlyMap<string, DaySum>;
