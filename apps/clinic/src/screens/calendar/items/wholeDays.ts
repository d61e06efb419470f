import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { type DayTimeRange, dayTimeAt } from '#/components/calendar/dayTime';

/** The number of days of an all-day item. `end` may be its last moment, or the first one after it. */
export const countWholeDays = (start: Date, end: Date) =>
  // The day on which summer time ends is an hour longer.
  Math.max(1, Math.ceil((end.getTime() - start.getTime() - HOUR_MS) / DAY_MS));

export const wholeDays = (firstDay: number, days: number): DayTimeRange => ({
  start: dayTimeAt(firstDay, 0),
  end: { day: firstDay + days - 1, hours: 23, minutes: 59 },
});
