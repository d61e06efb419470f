/*
 * Runs two hooks inside a small component that copies what they return into module variables,
 * where the tests wait for the expected values. Each test gets a newly opened clinic with the flag
 * for member schedules on; afterwards the clinic is closed and the flag, which outlives a single
 * test, is switched off.
 */
import { act, cleanup, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { useIsOrganizationScheduleUnset } from './useIsOrganizationScheduleUnset';
import { useScheduleSubjects } from './useScheduleSubjects';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  isMemberSchedulesEnabled$.set(true);
});
afterEach(async () => {
  await clinic.close();
  isMemberSchedulesEnabled$.set(false);
});

let subjects: string[];
let isUnset: boolean;
function Reader() {
  isUnset = useIsOrganizationScheduleUnset();
  // A label in parentheses stands for hours that the user may not edit.
  subjects = useScheduleSubjects().map(({ label, canEdit }) => (canEdit ? label : `(${label})`));
  return null;
}
const show = () =>
  clinic.show(
    <UserProvider value={{ userId: 'huda' } as UserContextValue}>
      <Reader />
    </UserProvider>,
  );

it("lists whose hours there are: the clinic's, one's own, those of doctors, then of others", async () => {
  // They are added in another order than the one expected below, and `former`, who is disabled,
  // must not be listed.
  const members = [
    { id: 'ahmad', first_name: 'أحمد', roles: ['assistant'] },
    { id: 'nobody', first_name: null, roles: ['owner'] },
    { id: 'sami', first_name: 'سامي', roles: ['owner', 'doctor'] },
    { id: 'basil', first_name: 'باسل' },
    { id: 'huda', first_name: 'هدى', roles: ['receptionist'] },
    { id: 'former', first_name: 'أمل', disabled_at: '2026-01-01T00:00:00.000Z' },
  ];
  for (const member of members) await addMember(clinic.db, member);
  // Without these two permissions the user can still edit their own hours, so only that label has
  // no parentheses.
  clinic.refused.add('organization_settings.edit').add('non_own_appointments.edit');
  await show();
  await waitFor(() => expect(subjects).toEqual(['(العيادة)', 'هدى', '(باسل)', '(سامي)', '(أحمد)', '(عضو بلا اسم)']));
  act(() => isMemberSchedulesEnabled$.set(false));
  expect(subjects).toEqual(['(العيادة)']);
});

it('says that the clinic has no hours, but only once everything has been downloaded', async () => {
  await addMember(clinic.db, { id: 'sami' });
  clinic.currentStatus.isFirstSyncCompleted = false;
  await show();
  // Two subjects, the clinic and the one member, show that the members have been read, so the
  // false below is not just the state before loading.
  await waitFor(() => expect(subjects).toHaveLength(2));
  expect(isUnset).toBe(false);
  cleanup();

  clinic.currentStatus.isFirstSyncCompleted = true;
  await show();
  await waitFor(() => expect(isUnset).toBe(true));
  await clinic.insert('organization_work_schedules', { id: '1', organization_id: 'clinic', day_of_week: 'sunday' });
  await clinic.sync();
  await waitFor(() => expect(isUnset).toBe(false));
});
