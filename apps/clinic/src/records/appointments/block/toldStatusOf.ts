import { isStatusBadgeVisible } from '../appointmentStatus';
import { type CalendarItemMeta, isAppointment } from './calendarItem';

/** What became of an appointment, as far as the calendar says so today. */
export const toldStatusOf = (meta: CalendarItemMeta, now = new Date()) => {
  const { status, starts_at: startsAt, ends_at: endsAt } = isAppointment(meta) ? meta : {};
  if (!status || !startsAt || !endsAt) return null;
  return isStatusBadgeVisible(status, { starts_at: startsAt, ends_at: endsAt }, now)
    ? { status, startsAt, endsAt }
    : null;
};
