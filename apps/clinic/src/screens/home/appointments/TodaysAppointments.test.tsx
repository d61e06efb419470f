/*
 * Runs the panel on a test clinic's database and moves the clock by hand: `today$` sets the day
 * and `minute$` the time. One test goes past midnight and opens an appointment, the other lets the
 * hours of a single day pass.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { minute$, today$ } from '#/library/locale/deviceLocale';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { TodaysAppointments } from './TodaysAppointments';

const form = vi.fn();
// Vitest lifts this call above the imports. That works because `form` is first touched when the
// layer renders, long after it has been assigned.
vi.mock('#/records/appointments/form/AppointmentRecordFormLayer', () => ({
  AppointmentRecordFormLayer: (props: object) => {
    form(props);
    return null;
  },
}));

/**
 * Local time, like the bounds of the day that is queried. Months count from zero, so 2 is March.
 */
const at = (day: number, hour: number) => new Date(2027, 2, day, hour).toISOString();

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const visit = (id: string, starts_at: string, ends_at: string, values = {}) => ({
  id,
  patient_profile_id: id,
  starts_at,
  ends_at,
  ...values,
});
/**
 * The names come in document order, so comparing them also checks which row lies above which.
 */
const names = () => screen.queryAllByText(/سامر|هدى|ليان/).map(({ textContent }) => textContent);
const show = () =>
  clinic.show(
    <Suspense>
      <TodaysAppointments />
    </Suspense>,
  );

beforeEach(async () => {
  today$.set('2027-03-08');
  minute$.set(Date.parse(at(8, 8)));
  clinic = await openTestClinic();
  await clinic.insert(
    'patient_profiles',
    ...['سامر', 'هدى', 'ليان'].map((first_name) => ({ id: first_name, first_name, organization_id: 'clinic' })),
  );
});
afterEach(() => clinic.close());

it('shows the appointments of the current day, also after midnight, and opens them', async () => {
  // The first visit ends exactly at midnight, where the 8th begins, and must not be listed on that
  // day.
  await clinic.insert(
    'patient_appointments',
    visit('سامر', at(7, 23), at(8, 0)),
    visit('هدى', at(8, 9), at(8, 10)),
    visit('ليان', at(9, 9), at(9, 10)),
  );
  const user = await show();
  await waitFor(() => expect(names()).toEqual(['هدى']));
  await user.click(screen.getByRole('button', { name: /هدى/ }));
  await waitFor(() => expect(form).toHaveBeenLastCalledWith(expect.objectContaining({ isOpen: true })));
  expect(form.mock.lastCall?.[0].initialValues).toMatchObject({ id: 'هدى' });

  act(() => today$.set('2027-03-09'));
  await waitFor(() => expect(names()).toEqual(['ليان']));
});

it('lists past visits above patients who wait and who come next, and says when nobody else comes', async () => {
  // With two members the panel treats the clinic as one with several doctors. Otherwise it would
  // pass no doctor's name to the rows.
  for (const id of ['عمر', 'رنا']) await addMember(clinic.db, { id });
  await clinic.insert(
    'patient_appointments',
    visit('سامر', at(8, 9), at(8, 10), { status: 'checked_in' }),
    visit('هدى', at(8, 9), at(8, 10), { status: 'completed' }),
    visit('ليان', at(8, 11), at(8, 12), { assigned_organization_member_id: 'عمر' }),
  );
  await show();
  // At 10:00 the completed visit is over, the patient who is checked in still waits, and the visit
  // at 11:00 comes next.
  act(() => minute$.set(Date.parse(at(8, 10))));
  await waitFor(() => expect(names()).toEqual(['هدى', 'سامر', 'ليان']));
  // A clinic with several doctors sees whose patients they are.
  screen.getByText('عمر');
  expect(screen.queryByText('لا مواعيد أخرى اليوم')).toBeNull();
  // At 13:00 the last visit has passed too, so `next` is empty. The waiting patient doesn't count
  // as somebody who comes.
  act(() => minute$.set(Date.parse(at(8, 13))));
  await screen.findByText('لا مواعيد أخرى اليوم');
  expect(names()).toHaveLength(3);
  // Nobody has noted that he left.
  screen.getByText('حضر');
});
