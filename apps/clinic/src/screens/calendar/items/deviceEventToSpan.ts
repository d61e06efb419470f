import { differenceInCalendarDays } from 'date-fns';
import { type DayTimeSpan, dateRangeToDayTimeSpan } from '#/components/calendar/dayTime';
import type { DeviceCalendarEvent, LocalEventItemMeta } from '#/records/appointments/block/calendarItem';
import { countWholeDays, wholeDays } from './wholeDays';

export type LocalEventSpan = DayTimeSpan<LocalEventItemMeta> & { meta: LocalEventItemMeta };

type Options = {
  /** Android gives whole days from midnight to midnight in Greenwich, iOS from midnight to midnight here. */
  allDayIsUtc: boolean;
};

/** What the calendar draws for an event of this device; days are counted from that of `origin`. */
export const deviceEventToSpan = (
  event: DeviceCalendarEvent,
  origin: Date,
  { allDayIsUtc }: Options,
): LocalEventSpan => {
  const { startDate, endDate } = event;
  const firstDate = allDayIsUtc
    ? new Date(startDate.getUTCFullYear(), startDate.getUTCMonth(), startDate.getUTCDate())
    : startDate;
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
