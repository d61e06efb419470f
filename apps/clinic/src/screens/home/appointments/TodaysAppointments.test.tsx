import { act, screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { expect, it, vi } from 'vitest';
import { today$ } from '#/library/locale/deviceLocale';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { TodaysAppointments } from './TodaysAppointments';

const form = vi.fn();
vi.mock('#/records/appointments/form/AppointmentRecordFormLayer', () => ({
  AppointmentRecordFormLayer: (props: object) => {
    form(props);
    return null;
  },
}));

const at = (day: number, hour: number) => new Date(2027, 2, day, hour).toISOString();

it('shows the appointments of the day that it is, also after midnight, and opens what somebody may edit', async () => {
  today$.set('2027-03-08');
  const clinic = await openTestClinic();
  const visit = (id: string, starts_at: string, ends_at: string, values = {}) => ({
    id,
    patient_profile_id: id,
    starts_at,
    ends_at,
    ...values,
  });
  await clinic.insert(
    'patient_profiles',
    ...['سامر', 'هدى', 'ليان'].map((first_name) => ({ id: first_name, first_name, organization_id: 'clinic' })),
  );
  await addMember(clinic.db, { id: 'عمر' });
  await clinic.insert(
    'patient_appointments',
    visit('سامر', at(7, 23), at(8, 0)),
    visit('هدى', at(8, 9), at(8, 10), { assigned_organization_member_id: 'عمر' }),
    visit('ليان', at(9, 9), at(9, 10)),
  );
  const user = await clinic.show(
    <Suspense>
      <TodaysAppointments />
    </Suspense>,
  );
  const names = () => screen.queryAllByText(/سامر|هدى|ليان/).map(({ textContent }) => textContent);
  await waitFor(() => expect(names()).toEqual(['هدى']));
  // Not the viewer's own.
  screen.getByText('عمر');
  await user.click(screen.getByRole('button', { name: /هدى/ }));
  await waitFor(() => expect(form).toHaveBeenLastCalledWith(expect.objectContaining({ isOpen: true })));
  expect(form.mock.lastCall?.[0].initialValues).toMatchObject({ id: 'هدى' });

  clinic.refused.add('non_own_appointments.edit');
  act(() => today$.set('2027-03-09'));
  await waitFor(() => expect(names()).toEqual(['ليان']));
  expect(screen.queryByRole('button')).toBeNull();
  await clinic.close();
});
