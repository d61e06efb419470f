import { type DayAxis, dayTimeToDate, resolveSpanDates } from '#/components/calendar/dayAxis';
import { absoluteMinute, type DayTime, type DayTimeRange } from '#/components/calendar/dayTime';
import type { TimeChange, Times } from '#/records/schedules/timeChange';

/**
 * A start counted from the first column that `former` reached: days before the page are those of the calendar, and not
 * all of them have columns.
 */
const fromReached = (start: DayTime, former: DayTimeRange): DayTime => {
  const daysBefore = Math.max(0, -former.start.day);
  return { ...start, day: start.day + daysBefore, hours: start.hours - daysBefore * 24 };
};

/** When something on the page is that began as `former`. */
export const datesOf = (axis: DayAxis, { start, end }: DayTimeRange, former: DayTimeRange): Times =>
  resolveSpanDates(axis, { start: fromReached(start, former), end });

/** An item was dropped where it begins at `start`. */
export const moveTo = (axis: DayAxis, start: DayTime, former: DayTimeRange): TimeChange => ({
  part: 'all',
  to: dayTimeToDate(axis, fromReached(start, former)),
});

/** One edge of an item was pulled. */
export const pullTo = (axis: DayAxis, span: DayTimeRange, former: DayTimeRange): TimeChange => {
  const { startDate, endDate } = datesOf(axis, span, former);
  return absoluteMinute(span.start) === absoluteMinute(former.start)
    ? { part: 'end', to: endDate }
    : { part: 'start', to: startDate };
};

/** The page on which it is now: the one after (1), the one before (-1), or still the same. */
export const pageOf = (axis: DayAxis, start: DayTime, former: DayTimeRange): -1 | 0 | 1 => {
  if (start.day >= axis.numColumns) return 1;
  return start.day < 0 && former.start.day >= 0 ? -1 : 0;
};
