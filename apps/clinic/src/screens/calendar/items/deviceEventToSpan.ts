import { addHours, differenceInCalendarDays } from 'date-fns';
import { type DayTimeSpan, dateRangeToDayTimeSpan } from '#/components/calendar/dayTime';
import type { DeviceCalendarEvent, LocalEventItemMeta } from '#/records/appointments/block/calendarItem';
import { countWholeDays, wholeDays } from './wholeDays';

export type LocalEventSpan = DayTimeSpan<LocalEventItemMeta> & { meta: LocalEventItemMeta };

type Options = {
  /** Android reports all-day events from midnight to midnight in UTC, iOS in the device's time zone. */
  allDayIsUtc: boolean;
};

/** Converts an event of the device into a span, whose days are counted from `origin`. */
export const deviceEventToSpan = (
  event: DeviceCalendarEvent,
  origin: Date,
  { allDayIsUtc }: Options,
): LocalEventSpan => {
  const { startDate, endDate } = event;
  const firstDate = allDayIsUtc
    ? new Date(startDate.getUTCFullYear(), startDate.getUTCMonth(), startDate.getUTCDate())
    : // Noon there: its midnight may be the evening before in a clinic elsewhere.
      addHours(startDate, 12);
  const times = event.allDay
    ? wholeDays(differenceInCalendarDays(firstDate, origin), countWholeDays(startDate, endDate))
    : dateRangeToDayTimeSpan(origin, startDate, endDate);
  return {
    id: `local-${event.id}`,
    ...times,
    meta: {
      type: 'calendar-event-local',
      title: event.title,
      notes: event.notes,
      calendarId: event.calendarId,
      color: event.color,
      is_all_day: event.allDay,
      localEvent: event,
    },
  };
};
