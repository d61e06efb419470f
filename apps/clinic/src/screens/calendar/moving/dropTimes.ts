import { type DayAxis, dayTimeToDate, resolveSpanDates } from '#/components/calendar/dayAxis';
import { absoluteMinute, type DayTime, type DayTimeRange } from '#/components/calendar/dayTime';
import type { TimeChange, Times } from '#/records/schedules/timeChange';

/**
 * Corrects the start of an item that began before the page. It is counted from the page's first column, since the days
 * before the page may be hidden.
 */
const fromReached = (start: DayTime, former: DayTimeRange): DayTime => {
  const daysBefore = Math.max(0, -former.start.day);
  return { ...start, day: start.day + daysBefore, hours: start.hours - daysBefore * 24 };
};

/** The dates of an item on the page; `former` is its span before a change. */
export const datesOf = (axis: DayAxis, { start, end }: DayTimeRange, former: DayTimeRange): Times =>
  resolveSpanDates(axis, { start: fromReached(start, former), end });

/** The change of an item that was dropped at `start`. */
export const moveTo = (axis: DayAxis, start: DayTime, former: DayTimeRange): TimeChange => ({
  part: 'all',
  to: dayTimeToDate(axis, fromReached(start, former)),
});

/** The change of an item that was resized to `span`. */
export const pullTo = (axis: DayAxis, span: DayTimeRange, former: DayTimeRange): TimeChange => {
  const { startDate, endDate } = datesOf(axis, span, former);
  return absoluteMinute(span.start) === absoluteMinute(former.start)
    ? { part: 'end', to: endDate }
    : { part: 'start', to: startDate };
};

/** The page on which a dropped item begins: the next one (1), the previous one (-1), or still the same (0). */
export const pageOf = (axis: DayAxis, start: DayTime, former: DayTimeRange): -1 | 0 | 1 => {
  if (start.day >= axis.numColumns) return 1;
  return start.day < 0 && former.start.day >= 0 ? -1 : 0;
};
