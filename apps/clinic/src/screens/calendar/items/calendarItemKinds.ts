import {
  type AppointmentItemSpan,
  type CalendarItemSpan,
  isAppointment,
} from '../../../records/appointments/block/calendarItem';

/** Whether it stands above the hours. */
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
