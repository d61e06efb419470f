/*
 * Builds the input for scheduling tests from short texts such as "2027-03-06 10:00". Every text
 * goes through `at`, which turns the clinic's local time into an instant, so the same test can be
 * told for any time zone. The builders fill in defaults first, then the times, then whatever the
 * caller passes as `more`, which therefore wins.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import type {
  SchedulingAppointment,
  SchedulingContext,
  SlotCandidate,
} from '#/records/appointments/scheduling/schedulingContext';
import { localDateToInstantMs } from '#/records/schedules/openWindows';
import type { SchedulingBlockedTime, WeeklyHours } from '#/records/schedules/weeklyHours';

const WEEK = ['saturday', 'sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday'];

/** Each day of the week the same: `daily('09:00-13:00', '14:00-17:00')`. */
export const daily = (...periods: string[]): WeeklyHours[] =>
  WEEK.flatMap((dayOfWeek) =>
    periods.map((period) => {
      // "09:00-13:00" becomes 09:00:00 and 13:00:00. Two periods make fourteen rows, two for each
      // day.
      const [startsAt = '', endsAt = ''] = period.split('-');
      return { dayOfWeek, startsAt: `${startsAt}:00`, endsAt: `${endsAt}:00` };
    }),
  );

/**
 * The parts of a clinic's schedule, told by its own clocks. It is open from 09:00 to 17:00, and all that is booked is
 * the doctor's.
 *
 *     const { context, candidate, booked } = testSchedule('Asia/Damascus');
 *     evaluateSlot(candidate('2027-03-06 10:00'), context({ appointments: [booked('2027-03-06 10:30')] }));
 */
export const testSchedule = (timeZone: string) => {
  // A day without a time means its midnight. "2027-03-06 10:30" is the day and 10 * 60 + 30 = 630
  // minutes.
  const at = (moment: string): number => {
    const [day = '', time = '00:00'] = moment.split(' ');
    const [hours = 0, minutes = 0] = time.split(':').map(Number);
    return localDateToInstantMs(day, hours * 60 + minutes, timeZone);
  };
  // The end is counted in elapsed time, not by the clock: where clocks change in between, the
  // local times differ by more or less than `minutes`.
  const span = (from: string, minutes: number) => ({ startsAt: at(from), endsAt: at(from) + minutes * MINUTE_MS });

  return {
    at,
    /** "2027-03-06 10:00" */
    read: (instant: number) =>
      new Date(instant).toLocaleString('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'short' }),
    // The start doubles as the id, so two bookings at the same time need an `id` in `more` to be
    // told apart.
    booked: (from: string, minutes = 60, more: Partial<SchedulingAppointment> = {}): SchedulingAppointment => ({
      ...{ id: from, canceledAt: null, chairId: null, doctorId: 'doctor', patientId: null },
      ...span(from, minutes),
      ...more,
    }),
    blocked: (from: string, minutes: number, more: Partial<SchedulingBlockedTime> = {}): SchedulingBlockedTime => ({
      ...{ id: from, memberId: null, isAllDay: false, reason: null },
      ...span(from, minutes),
      ...more,
    }),
    candidate: (from: string, minutes = 60, more: Partial<SlotCandidate> = {}): SlotCandidate => ({
      ...{ patientId: null, doctorId: 'doctor', chairId: null, excludeAppointmentId: null },
      ...span(from, minutes),
      ...more,
    }),
    // Fields in `more` replace the defaults whole and are not merged with them.
    context: (more: Partial<SchedulingContext> = {}): SchedulingContext => ({
      ...{ appointments: [], blockedTimes: [], externalEvents: [], chairs: [], ruleConfig: {} },
      workSchedules: daily('09:00-17:00'),
      bufferMinutes: 10,
      timeZone,
      now: at('2027-01-01'),
      ...more,
    }),
  };
};
