/*
 * Sorts the all-day items by start and then by label, and lists each one under every visible
 * column whose date it covers.
 */
import { startOfDay } from 'date-fns';
import { type DayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import { minuteOfDay } from '#/components/calendar/dayTime';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { isAllDayCalendarItem } from './calendarItemKinds';

const labelOf = ({ meta }: CalendarItemSpan): string => {
  switch (meta?.type) {
    case 'task':
      return meta.description ?? '';
    case 'member-blocked':
      return meta.reason ?? meta.assignee_name ?? '';
    case 'calendar-event-local':
    case 'calendar-event-remote':
      return meta.title ?? '';
    case 'calendar-event-hybrid':
      return meta.local.title ?? meta.remote.title ?? '';
    default:
      return '';
  }
};

/**
 * Items that start together are ordered by their label under Arabic collation.
 */
const compareItems = (one: CalendarItemSpan, other: CalendarItemSpan) =>
  one.start.day - other.start.day ||
  minuteOfDay(one.start) - minuteOfDay(other.start) ||
  labelOf(one).localeCompare(labelOf(other), 'ar');

/** The all-day items of each column. */
export const groupAllDayItemsByColumn = (spans: readonly CalendarItemSpan[], axis: DayAxis) => {
  const columns = new Map<number, CalendarItemSpan[]>();
  // `filter` makes a new array, so sorting leaves the caller's spans untouched. Sorting first also
  // keeps each column's list in order.
  for (const span of spans.filter(isAllDayCalendarItem).sort(compareItems)) {
    const { startDate, endDate } = resolveSpanDates(axis, span);
    for (const [column, date] of axis.dates.entries()) {
      // The start is taken back to midnight, or an item starting at 09:00 would miss the column of
      // its first day.
      if (date < startOfDay(startDate) || date > endDate) continue;
      const items = columns.get(column);
      if (items) items.push(span);
      else columns.set(column, [span]);
    }
  }
  // A column without items has no entry.
  return columns;
};
