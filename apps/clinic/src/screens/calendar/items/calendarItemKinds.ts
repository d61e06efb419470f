import {
  type AppointmentItemSpan,
  type CalendarItemMeta,
  type CalendarItemSpan,
  isAppointment,
  isExternalEvent,
} from '#/records/appointments/block/calendarItem';

/** Whether an item is shown in the all-day row instead of among the hours. */
export const isAllDayCalendarItem = ({ meta }: CalendarItemSpan): boolean => {
  switch (meta?.type) {
    case 'task':
      return meta.due_is_all_day;
    case 'member-blocked':
    case 'calendar-event-local':
    case 'calendar-event-remote':
      return meta.is_all_day;
    case 'calendar-event-hybrid':
      return meta.remote.is_all_day;
    default:
      return false;
  }
};

export const isAppointmentItem = (span: CalendarItemSpan): span is AppointmentItemSpan =>
  isAppointment(span.meta ?? {});

export type CalendarItemKind = 'appointment' | 'task' | 'blocked' | 'event';

/** The kind of an item, for counting and searching. */
export const hiddenDayItemKind = (meta: CalendarItemMeta | null | undefined): CalendarItemKind => {
  if (meta?.type === 'task') return 'task';
  if (meta?.type === 'member-blocked') return 'blocked';
  return meta && isExternalEvent(meta) ? 'event' : 'appointment';
};
