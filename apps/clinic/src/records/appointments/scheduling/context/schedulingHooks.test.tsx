/*
 * Runs the scheduling hooks against a test clinic whose rows the tests insert, and checks the
 * contexts, conflicts and suggestions that come back. `beforeEach` fixes the zone, the clock and
 * the people to book for; `afterEach` closes the clinic and resets what tests share. Hooks are
 * mounted through `follow`, which records each change of result in render order, so that a test
 * can take the last one, count them or search the whole history. `gather` builds on it for tests
 * that need one finished context.
 */
import { act, cleanup, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { timeZone$ } from '#/library/locale/deviceLocale';
import { blockedTimeInterval } from '#/records/schedules/blockedTimes';
import { openTestClinic } from '#test/openTestClinic';
import type { SchedulingContext } from '../schedulingContext';
import type { AppointmentSlotInput } from './toCandidate';
import { toCandidate } from './toCandidate';
import { type AppointmentConflictsResult, useAppointmentConflicts } from './useAppointmentConflicts';
import { type SchedulingContextRequest, useSchedulingContext } from './useSchedulingContext';
import { type SuggestedStartResult, useSuggestedAppointmentStart } from './useSuggestedAppointmentStart';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const home = process.env.TZ;
/**
 * Both must agree: `useSchedulingContext` reads `timeZone$`, while `useSuggestedAppointmentStart`
 * asks `Intl` through `resolveTimeZone`, which follows the zone of the process.
 */
const setZone = (zone: string) => {
  process.env.TZ = zone;
  timeZone$.set(zone);
};

/**
 * The hooks run for the organization `clinic`; rows of `other` are there to be left out or reduced
 * to an absence.
 */
const [here, there] = [{ organization_id: 'clinic' }, { organization_id: 'other' }];
beforeEach(async () => {
  setZone('Asia/Damascus');
  // Only `Date` is faked. Real timers keep running, which `waitFor` needs for its polling.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-22T10:40:30+03:00') });
  clinic = await openTestClinic();
  await clinic.insert('patient_profiles', { ...here, id: 'rana' }, { ...there, id: 'stranger' });
  // Lina has two memberships with one `user_id`. That link alone tells that `lina-there` is the
  // same doctor as `lina`.
  await clinic.insert(
    'user_organization_associations',
    { ...here, id: 'lina', user_id: 'u-lina' },
    { ...here, id: 'omar', user_id: 'u-omar' },
    { ...there, id: 'lina-there', user_id: 'u-lina' },
    { ...there, id: 'sami-there', user_id: 'u-sami' },
  );
});
afterEach(async () => {
  await clinic.close();
  // The flag outlives a test, so one that turns it on would change the queries of those after it.
  isMemberSchedulesEnabled$.set(false);
  vi.useRealTimers();
  process.env.TZ = home;
});

/**
 * Reads the text at +03:00, the offset of Damascus, whatever `setZone` has chosen. The test in
 * Cairo therefore writes its moments in UTC.
 */
const at = (text: string) => Date.parse(`${text}+03:00`);
const iso = (text: string) => new Date(at(text)).toISOString();
const book = (id: string, from: string, to: string, more: object) =>
  clinic.insert('patient_appointments', { id, starts_at: iso(from), ends_at: iso(to), ...more });

const Asker = <Result,>({ useResult, results }: { useResult: () => Result; results: Result[] }) => {
  const result = useResult();
  // Recorded while rendering, not in an effect, so that results which are soon replaced are kept
  // as well.
  if (result !== results.at(-1)) results.push(result);
  return null;
};
/** All results of the hook while it is mounted. The same object again is no new result. */
const follow = async <Result,>(useResult: () => Result) => {
  const results: Result[] = [];
  await clinic.show(<Asker useResult={useResult} results={results} />);
  return results;
};

const gather = async (request: Partial<SchedulingContextRequest> = {}) => {
  const asked = { anchorMs: at('2026-12-22T15:00'), doctorId: 'lina', daysAfter: 2, ...request };
  const contexts = await follow(() => useSchedulingContext(asked).ctx);
  await waitFor(() => expect(contexts.at(-1)).toBeTruthy());
  return contexts.at(-1) as SchedulingContext;
};

it('knows what is booked in this clinic, and when its doctor is busy in another', async () => {
  const rana = { patient_profile_id: 'rana' };
  // Begins before the first day but reaches 30 minutes into it, so a query by start alone would
  // miss it.
  await book('night', '2026-12-21T23:30', '2026-12-22T00:30', rana);
  // Has no patient, so its clinic is found through Omar's membership.
  await book('last-day', '2026-12-24T23:00', '2026-12-24T23:30', { assigned_organization_member_id: 'omar' });
  await book('before', '2026-12-21T09:00', '2026-12-21T10:00', rana);
  // Two days after the 22nd end at midnight before the 25th. This one starts at exactly that
  // moment, which is already outside.
  await book('after', '2026-12-25T00:00', '2026-12-25T01:00', rana);
  // An appointment counts as cancelled by `canceled_at` or by its status; each of these two rows
  // has just one of the marks.
  await book('cancelled', '2026-12-22T12:00', '2026-12-22T13:00', { ...rana, canceled_at: iso('2026-12-20T12:00') });
  await book('of-status', '2026-12-22T12:00', '2026-12-22T13:00', { ...rana, status: 'cancelled' });
  const stranger = { patient_profile_id: 'stranger' };
  await book('there', '2026-12-22T12:00', '2026-12-22T13:00', {
    ...stranger,
    assigned_organization_member_id: 'lina-there',
  });
  // Another doctor's work in another clinic concerns nobody here: it must appear neither as an
  // appointment nor as a blocked time.
  await book('not-hers', '2026-12-22T12:00', '2026-12-22T13:00', {
    ...stranger,
    assigned_organization_member_id: 'sami-there',
  });
  const { appointments, blockedTimes, now } = await gather();
  expect(appointments.map(({ id }) => id).sort()).toEqual(['last-day', 'night']);
  expect(blockedTimes).toEqual([
    {
      id: 'there',
      memberId: 'lina',
      startsAt: at('2026-12-22T12:00'),
      endsAt: at('2026-12-22T13:00'),
      isAllDay: false,
      reason: null,
    },
  ]);
  // Rounded down to the minute, so that an appointment booked for "now" is not in the past.
  expect(now).toBe(at('2026-12-22T10:40'));
});

// In Cairo the clocks go back at the end of October 28, 2027, so that day has 25 hours: from 21:00
// UTC to 22:00 UTC on the next day. Adding 24 hours to its start would end it an hour early.
// `end_date` is the first day that is free again.
it('closes only one day when the clocks change on it', async () => {
  setZone('Africa/Cairo');
  await clinic.insert('member_blocked_times', {
    ...here,
    id: 'holiday',
    starts_at: '2027-10-27T21:00:00.000Z',
    ends_at: '2027-10-28T21:59:59.999Z',
    start_date: '2027-10-28',
    end_date: '2027-10-29',
  });
  const { blockedTimes, timeZone } = await gather({ anchorMs: Date.parse('2027-10-28T10:00:00Z') });
  expect(timeZone).toBe('Africa/Cairo');
  const [{ start, end }] = blockedTimes.map((blocked) => blockedTimeInterval(blocked, timeZone)) as [
    { start: number; end: number },
  ];
  expect([start, end]).toEqual([Date.parse('2027-10-27T21:00:00Z'), Date.parse('2027-10-28T22:00:00Z')]);
});

it('knows the doctor’s own hours, other work and other calendars, as far as they are considered', async () => {
  const hours = { day_of_week: 'tuesday', starts_at: '09:00:00', ends_at: '12:00:00' };
  // The same hours under both memberships: the first row has to come back as the member's hours
  // here, the second as a commitment elsewhere, hence one of each below.
  await clinic.insert(
    'member_work_schedules',
    { ...hours, id: 'h1', organization_association_id: 'lina', user_id: 'u-lina' },
    { ...hours, id: 'h2', organization_association_id: 'lina-there', user_id: 'u-lina' },
  );
  const event = { user_id: 'u-lina', status: 'confirmed', user_busy_status: 'busy' };
  const times = { starts_at: iso('2026-12-22T12:00'), ends_at: iso('2026-12-22T13:00') };
  await clinic.insert(
    'external_calendar_events',
    { ...event, ...times, id: 'lunch' },
    { ...event, ...times, id: 'free', user_busy_status: 'available' },
    { ...event, ...times, id: 'called-off', status: 'cancelled' },
    { ...event, ...times, id: 'not-hers', user_id: 'u-omar' },
  );
  isMemberSchedulesEnabled$.set(true);
  const { memberWorkSchedules, externalCommitments, externalEvents, doctorUserId } = await gather();
  expect([memberWorkSchedules?.length, externalCommitments?.length, doctorUserId]).toEqual([1, 1, 'u-lina']);
  // An event marked as available is still passed on, only not as busy. Cancelled events and those
  // of other users are dropped by the query.
  expect(externalEvents.map(({ id, busy }) => [id, busy])).toEqual([
    ['lunch', true],
    ['free', false],
  ]);
  // Needs `act`, since the hook from the first `gather` may still be mounted and would render
  // again.
  act(() => isMemberSchedulesEnabled$.set(false));
  const less = await gather({ considerations: { externalEvents: false } });
  // What is not considered becomes an empty list. If it stayed undefined, the context would never
  // be finished and `gather` would time out.
  expect([less.memberWorkSchedules, less.externalCommitments, less.externalEvents]).toEqual([[], [], []]);
});

it('warns of a taken time with others close to it, but not of the appointment that is being edited', async () => {
  await book('a', '2026-12-22T12:00', '2026-12-22T13:00', {
    patient_profile_id: 'rana',
    assigned_organization_member_id: 'lina',
  });
  const slot = { startsAtISO: iso('2026-12-22T12:30'), durationMinutes: 60, doctorId: 'lina' };
  const last = async (more: Partial<AppointmentSlotInput>) => {
    const results = await follow<AppointmentConflictsResult>(() => useAppointmentConflicts({ ...slot, ...more }));
    await waitFor(() => expect(results.at(-1)?.isReady).toBe(true));
    const { conflicts, alternatives } = results.at(-1) as AppointmentConflictsResult;
    return { kinds: conflicts.map(({ kind }) => kind), starts: alternatives.map(({ start }) => start) };
  };
  // 12:30 to 13:30 overlaps `a`. Of the alternatives, 10:40 is the current minute and ends at
  // 11:40, before `a` begins; 13:00 is the moment when `a` ends.
  expect(await last({})).toEqual({
    kinds: ['doctor_conflict'],
    starts: [at('2026-12-22T10:40'), at('2026-12-22T13:00')],
  });
  // Without conflicts no alternatives are searched, so both lists are empty.
  expect(await last({ id: 'a' })).toEqual({ kinds: [], starts: [] });
  // The days read from the 20th on reach just to the 22nd, where the first times that are not past
  // are found.
  expect(await last({ startsAtISO: iso('2026-12-20T12:30') })).toEqual({
    kinds: ['past_time'],
    starts: [at('2026-12-22T10:40'), at('2026-12-22T13:00')],
  });
});

// `NaN` gets past both the `?? 0` fallback and the `<= 0` comparison in `toCandidate`; only the
// check for a finite number stops it.
it.each<[string, Partial<AppointmentSlotInput>]>([
  ['no start', { startsAtISO: '' }],
  ['no moment', { startsAtISO: 'soon' }],
  ['no duration', { durationMinutes: 0 }],
  ['no number', { durationMinutes: Number.NaN }],
])('examines no appointment with %s', (_, input) => {
  expect(toCandidate({ startsAtISO: iso('2026-12-22T12:30'), durationMinutes: 60, ...input })).toBeNull();
});

it('suggests no nights to a clinic that has set no hours', async () => {
  const anchorDay = new Date('2026-12-23T10:00:00+03:00');
  const morning = { start: 6 * 60, end: 12 * 60 };
  // A preference may narrow the daytime but not begin before it: a morning from 6:00 is cut to
  // 9:00, so both rounds expect the same start.
  for (const preferred of [undefined, { patient: null, doctor: morning }]) {
    const results = await follow(() => useSuggestedAppointmentStart({ enabled: true, anchorDay, preferred }));
    await waitFor(() => expect(results.at(-1)?.startISO).toBe(iso('2026-12-23T09:00')));
  }
});

it("does not compute suggestions again for changes that don't affect them", async () => {
  const anchorDay = new Date();
  // The considerations are a new object on each render. The count below stays the same only
  // because the context compares them by content.
  const results = await follow<SuggestedStartResult>(() =>
    useSuggestedAppointmentStart({ enabled: true, anchorDay, considerations: { patientAppointments: true } }),
  );
  await waitFor(() => expect(results.at(-1)?.startISO).toBe(iso('2026-12-22T11:00')));
  // Counted once the suggestion is there, so that the results on the way to it don't matter.
  const count = results.length;
  // A year later, far beyond the days that are read, so the hook must return the very same object.
  await book('far', '2027-12-22T11:00', '2027-12-22T12:00', { patient_profile_id: 'rana' });
  await clinic.sync();
  expect(results).toHaveLength(count);
  // Takes the suggested hour itself, so a new result has to follow.
  await book('near', '2026-12-22T11:00', '2026-12-22T12:00', { patient_profile_id: 'rana' });
  await clinic.sync();
  expect(results.length).toBeGreaterThan(count);
});

it('suggests no time that was booked while the form was closed', async () => {
  const anchorDay = new Date();
  const open = () =>
    follow<SuggestedStartResult>(() => useSuggestedAppointmentStart({ enabled: true, anchorDay, patientId: 'rana' }));
  const before = await open();
  await waitFor(() => expect(before.at(-1)?.startISO).toBe(iso('2026-12-22T11:00')));
  // Unmounts the form, so nothing follows the bookings while the next one is made.
  cleanup();
  await book('meanwhile', '2026-12-22T11:00', '2026-12-22T12:00', { patient_profile_id: 'rana' });
  const after = await open();
  await waitFor(() => expect(after.at(-1)?.isReady).toBe(true));
  // Searches all results, not just the last: an outdated suggestion shown for a single render
  // could already be written into the form.
  expect(after.map(({ startISO }) => startISO)).not.toContain(iso('2026-12-22T11:00'));
});
