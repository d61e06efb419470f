/*
 * Returns error texts keyed by the field under which they belong; an empty object means that the
 * values can be saved. The checks stop at the first that fails, except that a missing date and a
 * missing time are reported together.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { LONGEST_APPOINTMENT_MS } from '@quorvelane/domain/longestAppointment';
import { TOO_LONG_ERROR } from '../longestTimes';
import type { AppointmentFormValues } from './appointmentValues';

export const DATE_REQUIRED_ERROR = 'يجب تحديد تاريخ البدء';
export const TIME_REQUIRED_ERROR = 'يجب تحديد وقت البدء';
export const MINUTES_ERROR = 'يجب أن تكون الدقائق بين ٠ و٥٩';
export const DURATION_ERROR = 'يجب أن تكون مدة الموعد أكبر من صفر';

const MOST_MINUTES = LONGEST_APPOINTMENT_MS / MINUTE_MS;

type Errors = Partial<Record<keyof AppointmentFormValues, string>>;

/** Checks start and duration; the duration only once there is a start. */
export const validateAppointment = ({
  starts_at_date,
  starts_at_time,
  duration_hours,
  duration_minutes,
}: AppointmentFormValues): Errors => {
  if (!starts_at_date || !starts_at_time) {
    return {
      ...(!starts_at_date && { starts_at_date: DATE_REQUIRED_ERROR }),
      ...(!starts_at_time && { starts_at_time: TIME_REQUIRED_ERROR }),
    };
  }
  const minutes = duration_minutes ?? 0;
  // Comes before the total, where 1 hour and 75 minutes would pass as 135 minutes.
  if (minutes > 59) return { duration_minutes: MINUTES_ERROR };
  // An empty field counts as 0: no hours and 30 minutes give 30, while two empty fields give 0 and
  // the error below.
  const total = (duration_hours ?? 0) * 60 + minutes;
  if (total <= 0) return { duration_hours: DURATION_ERROR };
  return total > MOST_MINUTES ? { duration_hours: TOO_LONG_ERROR } : {};
};
