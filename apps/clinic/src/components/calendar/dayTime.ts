/** A wall-clock time, some days after the first one that is shown. Sums may leave hours and minutes out of their range. */
export type DayTime = { day: number; hours: number; minutes: number };

/** What a calendar draws and moves; `end` is the first moment after it. */
export type DayTimeSpan<Meta = unknown> = {
  /** Absent while it is being made. */
  id?: string;
  /** `day` is a column of the page. */
  start: DayTime;
  /** `end.day - start.day` is how many calendar days it lasts, hidden ones counted. */
  end: DayTime;
  meta?: Meta;
};
