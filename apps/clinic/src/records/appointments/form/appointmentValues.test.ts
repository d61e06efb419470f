/*
 * Checks the way from form values to a stored appointment and back, and what an edit of one
 * writes. Cases turn typed parts into columns with formValuesToAppointment; some lead the result
 * back through appointmentToFormValues, where both directions must agree on the instant. They
 * share a mocked time zone, set before each case and undone after it.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Temporal } from '#/utils/plainDates';
import {
  type AppointmentFormValues,
  appointmentChanges,
  appointmentToFormValues,
  composeStartParts,
  formValuesToAppointment,
  startPartsToISO,
} from './appointmentValues';

/**
 * The expected UTC strings hold only while conversions take their zone from Temporal.Now; mocking
 * it keeps the machine's own zone out.
 */
const inZone = (zone: string) => vi.spyOn(Temporal.Now, 'timeZoneId').mockReturnValue(zone);
beforeEach(() => {
  inZone('Asia/Damascus');
});
afterEach(() => {
  vi.restoreAllMocks();
  // Restoring mocks does not bring back the real clock, which one case replaces.
  vi.useRealTimers();
});

const starting = (date: string, time: string) => ({
  starts_at_date: Temporal.PlainDate.from(date),
  starts_at_time: Temporal.PlainTime.from(time),
});
const tuesday = starting('2027-03-02', '10:30');

// Absent hours count as one, but 0 counts as none: 30 minutes alone give 60 + 30 = 90, with 0
// hours just 30. A sum of 0 falls back to 60.
it.each<[string, AppointmentFormValues, number]>([
  ['no duration', {}, 60],
  ['0 hours and 0 minutes', { duration_hours: 0, duration_minutes: 0 }, 60],
  ['0 hours and 30 minutes', { duration_hours: 0, duration_minutes: 30 }, 30],
  ['no hours and 30 minutes', { duration_minutes: 30 }, 90],
  ['2 hours', { duration_hours: 2 }, 120],
])('with %s an appointment takes %3$i minutes', (_, duration, minutes) => {
  const { starts_at, ends_at } = formValuesToAppointment({ ...tuesday, ...duration });
  expect(starts_at).toBe('2027-03-02T07:30:00.000Z');
  expect(Date.parse(ends_at ?? '') - Date.parse(starts_at ?? '')).toBe(minutes * MINUTE_MS);
});

it('begins now and takes an hour while a part of the start is missing', () => {
  vi.useFakeTimers({ now: new Date('2027-03-02T06:00:00.250Z') });
  const { starts_at_time } = tuesday;
  expect([composeStartParts(null, starts_at_time), startPartsToISO(null, starts_at_time)]).toEqual([null, null]);
  expect(startPartsToISO({ typed: '31/2' } as never, starts_at_time)).toBeNull();
  // The typed 3 hours are ignored: without a complete start, the appointment runs for 60 minutes
  // from the frozen clock.
  expect(formValuesToAppointment({ starts_at_time, duration_hours: 3 })).toMatchObject({
    starts_at: '2027-03-02T06:00:00.250Z',
    ends_at: '2027-03-02T07:00:00.250Z',
  });
});

it('creates a cancelled appointment if there is a cancel time', () => {
  const canceled_at = '2027-03-01T08:00:00.000Z';
  expect(formValuesToAppointment({ ...tuesday, canceled_at })).toMatchObject({ status: 'cancelled', canceled_at });
  expect(formValuesToAppointment({ ...tuesday, canceled_at: '' })).toMatchObject({
    status: 'scheduled',
    canceled_at: null,
  });
});

it('stores empty choices as null', () => {
  expect(formValuesToAppointment({ ...tuesday, treatment_id: '', assigned_chair_id: '' })).toMatchObject({
    treatment_id: null,
    assigned_chair_id: null,
  });
});

it.each([
  ['the evening before clocks go forward', 'Africa/Cairo', '2027-04-29', '22:30', '2027-04-29T20:30:00.000Z'],
  ['the evening on which they go back', 'Africa/Cairo', '2027-10-28', '21:30', '2027-10-28T18:30:00.000Z'],
  ['a time that is skipped', 'Africa/Cairo', '2027-04-30', '00:30', '2027-04-29T22:30:00.000Z'],
])('stores and shows %s as it was typed', (_, zone, date, time, stored) => {
  inZone(zone);
  const typed = { ...starting(date, time), duration_hours: 2, duration_minutes: 15 };
  const appointment = formValuesToAppointment(typed);
  expect(appointment.starts_at).toBe(stored);
  const shown = appointmentToFormValues(appointment);
  // The length is elapsed time, not a difference of clock readings: 2:15 after 20:30Z is 22:45Z,
  // which Cairo shows as 01:45, since its clocks have skipped an hour.
  expect([shown.duration_hours, shown.duration_minutes]).toEqual([2, 15]);
  // Compares instants, not the digits shown: 00:30 does not exist on 30 April, and the stored
  // 22:30Z is 01:30 in Cairo. Converting that again must not move it.
  expect(startPartsToISO(shown.starts_at_date, shown.starts_at_time)).toBe(stored);
});

it('gives a new appointment an hour', () => {
  expect(appointmentToFormValues({ patient_profile_id: 'rana' })).toMatchObject({
    patient_profile_id: 'rana',
    starts_at_date: null,
    duration_hours: 1,
    duration_minutes: 0,
  });
});

const visit = {
  id: 'visit',
  patient_profile_id: 'samer',
  treatment_id: 'root canal',
  starts_at: '2027-03-02T07:30:00.000Z',
  ends_at: '2027-03-02T08:30:00.000Z',
  notes: 'قديمة',
};
// Columns that belong together are written together. A longer visit changes only ends_at, yet
// starts_at comes along; another treatment brings treatment_type_step_id, though that is null on
// both sides of the comparison.
it.each<[string, AppointmentFormValues, object]>([
  ['nothing', {}, {}],
  ['the same time typed again', tuesday, {}],
  ['an emptied note', { notes: undefined }, { notes: null }],
  [
    'a longer visit: its start comes along',
    { duration_hours: 2 },
    { starts_at: '2027-03-02T07:30:00.000Z', ends_at: '2027-03-02T09:30:00.000Z' },
  ],
  [
    'another patient without the treatment',
    { patient_profile_id: 'rana', treatment_id: null },
    { patient_profile_id: 'rana', treatment_id: null, treatment_type_step_id: null },
  ],
])('an edit writes only what was changed: %s', (_, typed, changes) => {
  const opened = appointmentToFormValues(visit);
  expect(appointmentChanges(opened, { ...opened, ...typed })).toEqual(changes);
});
