/*
 * Tests the search for visits affected by a closed time or by changed working hours, and the layer
 * that lists them. Each test fills a fresh test database, calls the search or one of the `show`
 * functions, and then reads the shared `closedVisits$` or the rendered layer. The clock stands at
 * noon on Tuesday, 9 March 2027, since only coming visits count.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { DAY_ORDER, dayScheduleOf, newSegment, type ScheduleSubject } from '#/records/schedules/week/scheduleWeek';
import { Temporal } from '#/utils/plainDates';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { appointmentForm$, forgetCalendarForms, hoursEditor$ } from '../state/calendarForms';
import { ClosedVisitsLayer } from './ClosedVisitsLayer';
import { closedVisits$, findVisitsIn, hideClosedVisits, showVisitsIn, showVisitsOutside } from './closedVisits';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
// Only `Date` is faked: real timers keep running, so that `waitFor` and the database can still
// wait.
beforeEach(async () => {
  // A Tuesday.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-09T12:00') });
  clinic = await openTestClinic();
  await clinic.insert('patient_profiles', { id: 'lian', organization_id: 'clinic', first_name: 'ليان' });
  await clinic.insert('patient_profiles', { id: 'stranger', organization_id: 'other', first_name: 'غريب' });
});
afterEach(async () => {
  // The state belongs to the module and outlives a test. A list left open would also hand its
  // `hoursBefore` to the next call of `showVisitsOutside`.
  hideClosedVisits();
  forgetCalendarForms();
  await clinic.close();
  vi.useRealTimers();
});

/**
 * Takes a day and time of March 2027 in local time, such as '10T10:30'.
 */
const iso = (local: string) => new Date(`2027-03-${local}`).toISOString();
/**
 * Books Lian with Rana unless `more` says otherwise; no end is checked against other visits, so
 * they may overlap.
 */
const book = (id: string, from: string, to: string, more = {}) =>
  clinic.insert('patient_appointments', {
    id,
    patient_profile_id: 'lian',
    assigned_organization_member_id: 'rana',
    starts_at: iso(from),
    ends_at: iso(to),
    ...more,
  });
/**
 * Without a `member_id` in `more`, the whole clinic is closed. The id is fixed, so a test can
 * close one time only.
 */
const close = (from: string, to: string, more = {}) =>
  clinic.insert('member_blocked_times', {
    id: 'closed',
    organization_id: 'clinic',
    starts_at: iso(from),
    ends_at: iso(to),
    ...more,
  });
const shown = () => closedVisits$.visits.peek().map(({ id }) => id);

it.each<[string, Parameters<typeof close>, string[]]>([
  ['hours', ['10T10:30', '10T12:00'], ['into', 'within', 'omar']],
  [
    'a whole day',
    ['10T00:00', '10T23:59', { start_date: '2027-03-10', end_date: '2027-03-11' }],
    ['before', 'into', 'within', 'omar', 'after'],
  ],
  ['the absence of a doctor', ['10T10:30', '10T12:00', { member_id: 'omar' }], ['omar']],
  ['a day that is over', ['08T00:00', '08T23:59'], []],
])('finds the coming visits in %s that are closed', async (_, closed, found) => {
  await book('past', '08T10:00', '08T11:00');
  await book('before', '10T09:30', '10T10:30');
  await book('into', '10T10:15', '10T10:45');
  await book('within', '10T11:00', '10T11:30');
  await book('omar', '10T11:30', '10T12:00', { assigned_organization_member_id: 'omar' });
  await book('after', '10T12:00', '10T13:00');
  await book('cancelled', '10T11:00', '10T11:30', { status: 'cancelled' });
  await book('elsewhere', '10T11:00', '10T11:30', { patient_profile_id: 'stranger' });
  await close(...closed);
  // With 10:30 to 12:00 closed, 'before' ends at 10:30 and 'after' begins at 12:00: they only
  // touch it and don't count, while 'into' overlaps by 15 minutes. 'elsewhere' belongs to a
  // patient of another organization. The order matters too, as the search sorts by start.
  expect((await findVisitsIn(clinic.db, 'closed')).map(({ id }) => id)).toEqual(found);
});

/**
 * The same hours on each day but Friday, which has none. `week(null, '09:00', 8)` is the clinic
 * from 09:00 to 17:00.
 */
const week = (memberId: string | null, from: string, hours: number): ScheduleSubject => ({
  memberId,
  days: DAY_ORDER.map((day) =>
    dayScheduleOf(day, day === 'friday' ? [] : [newSegment(Temporal.PlainTime.from(from), { hours })]),
  ),
});

it.each<[string, ScheduleSubject, ScheduleSubject, string[]]>([
  ['of the clinic', week(null, '09:00', 8), week(null, '09:00', 4), ['afternoon']],
  ['of a doctor', week('omar', '09:00', 8), week('omar', '12:00', 4), ['omar']],
  ['of a clinic that had none', { memberId: null, days: [] }, week(null, '09:00', 4), ['afternoon', 'evening']],
])('lists the visits that fall outside the new hours %s', async (_, before, after, found) => {
  await book('morning', '10T10:00', '10T11:00');
  await book('omar', '10T10:30', '10T11:00', { assigned_organization_member_id: 'omar' });
  await book('afternoon', '10T14:00', '10T15:00');
  // Was outside the former hours, too.
  await book('evening', '10T20:00', '10T21:00');
  // A visit is listed if it fitted the former hours and doesn't fit the new ones. Shortened to
  // 13:00, the clinic loses 'afternoon' at 14:00. Where there were no hours, every time counted as
  // working, so 'evening' at 20:00 is lost as well. For Omar's hours only his own visits are
  // searched.
  await showVisitsOutside(clinic.db, 'clinic', { stored: { subjects: [before] }, values: { subjects: [after] } });
  expect(shown()).toEqual(found);
});

it('names those whose own hours no longer fit into the clinic’s, until they do', async () => {
  await addMember(clinic.db, { id: 'omar', first_name: 'عمر' });
  await addMember(clinic.db, { id: 'rana', first_name: 'رنا' });
  isMemberSchedulesEnabled$.set(true);
  const others = [week('rana', '14:00', 2), { ...week('free', '09:00', 2), followsClinic: true }];
  const stored = { subjects: [week(null, '09:00', 8), week('omar', '09:00', 3), ...others] };
  // The clinic moves from 09:00–17:00 to 13:00–21:00. Omar's 09:00 to 12:00 then lies wholly
  // outside, whereas Rana's 14:00 to 16:00 still fits.
  const moved = { subjects: [week(null, '13:00', 8), week('omar', '09:00', 3), ...others] };
  const user = await clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <ClosedVisitsLayer />
    </UserProvider>,
  );
  await showVisitsOutside(clinic.db, 'clinic', { stored, values: moved });
  const omar = await screen.findByTestId('left-out-omar');
  // The row may appear before the name is loaded, so its text is waited for.
  await waitFor(() => expect(omar.textContent).toMatch(/^عمر.*لا تُقترح/));
  expect(screen.queryByTestId('left-out-rana')).toBeNull();
  await user.click(omar);
  expect(hoursEditor$.peek()).toEqual({ isOpen: true, memberId: 'omar' });

  // From 12:00 to 15:00, Omar has one hour before the clinic opens, so only a part is outside.
  const partly = { subjects: [week(null, '13:00', 8), week('omar', '12:00', 3), ...others] };
  await showVisitsOutside(clinic.db, 'clinic', { stored: moved, values: partly });
  await waitFor(() => expect(screen.getByTestId('left-out-omar').textContent).toMatch(/جزء من الدوام/));
  const fitting = { subjects: [week(null, '13:00', 8), week('omar', '13:00', 3), ...others] };
  // From 13:00 Omar fits again. No visits are booked here, so nothing is left to list and the
  // layer closes by itself.
  await showVisitsOutside(clinic.db, 'clinic', { stored: partly, values: fitting });
  expect(closedVisits$.isOpen.peek()).toBe(false);
  isMemberSchedulesEnabled$.set(false);
});

it('shows whom to call, and drops each visit that is moved', async () => {
  await clinic.insert('patient_phone_numbers', { id: 'phone', patient_profile_id: 'lian', value: '+963944120365' });
  await book('first', '10T10:00', '10T11:00');
  await book('second', '10T11:00', '10T12:00');
  await close('10T09:00', '10T17:00');
  const user = await clinic.show(<ClosedVisitsLayer />);
  // The layer is already rendered, closed, and opens through the shared state alone.
  await showVisitsIn(clinic.db, 'closed');
  const first = await screen.findByTestId('closed-visit-first');
  expect(first.textContent).toMatch(/ليان.*10:00.*944/);
  await user.click(first);
  expect(appointmentForm$.peek()).toMatchObject({ isOpen: true, appointment: { id: 'first' } });

  // Moves the visit directly in the table, as if from elsewhere. The remembered list isn't
  // touched: 'first' has to vanish because its start differs from the remembered one, while
  // 'second' stays.
  await clinic.db
    .updateTable('patient_appointments')
    .set({ starts_at: iso('11T10:00') })
    .where('id', '=', 'first')
    .execute();
  await clinic.sync();
  await waitFor(() => expect(screen.queryByTestId('closed-visit-first')).toBeNull());
  expect(screen.getByTestId('closed-visit-second')).toBeTruthy();
});
