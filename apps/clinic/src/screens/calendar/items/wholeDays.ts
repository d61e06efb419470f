import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { type DayTimeRange, dayTimeAt } from '#/components/calendar/dayTime';

/** How many days something lasts that is given by its first moment and its last, or by the first after it. */
export const countWholeDays = (start: Date, end: Date) =>
  // The day on which the clock is put back is an hour longer.
  Math.max(1, Math.ceil((end.getTime() - start.getTime() - HOUR_MS) / DAY_MS));

export const wholeDays = (firstDay: number, days: number): DayTimeRange => ({
  start: dayTimeAt(firstDay, 0),
  end: { day: firstDay + days - 1, hours: 23, minutes: 59 },
});
