import { act, screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { defaultFormValues } from '../filters/calendarFilters';
import {
  blockedTimeForm$,
  forgetCalendarForms,
  openBlockedTimeForm,
  openTaskForm,
  taskForm$,
} from '../state/calendarForms';
import CalendarForms from './CalendarForms';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  forgetCalendarForms();
  await clinic.close();
});

const NOTHING = { patient_profile_id: null, treatment_id: null, assigned_organization_member_id: null };
const show = (assignedOrganizationMemberIds: string[] | null) =>
  clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <Suspense>
        <CalendarForms
          filters={{ ...defaultFormValues, assignedOrganizationMemberIds }}
          booking={{ initialValues: NOTHING, clearPatientPreselection: () => {} }}
          anchorDay={new Date()}
        />
      </Suspense>
    </UserProvider>,
  );

it.each([
  ['who works here', null, 'omar'],
  ['who has left', '2026-03-01T09:00:00.000Z', null],
])('assigns a new task to the doctor to whom the calendar is filtered: one %s', async (_, disabled_at, assignee) => {
  await addMember(clinic.db, { id: 'omar', disabled_at });
  const user = await show(['omar']);
  await act(async () => openTaskForm(null));
  await user.type(await screen.findByTestId('task-name'), 'طلب قفازات');
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(taskForm$.isOpen.peek()).toBe(false));
  const tasks = await clinic.db.selectFrom('todos').selectAll().execute();
  expect(tasks).toMatchObject([{ assigned_organization_member_id: assignee }]);
});

it.each([
  ['who works here', null, 'omar'],
  ['who has left', '2026-03-01T09:00:00.000Z', 'rana'],
])('blocks the time of the doctor in whose lane it was selected: one %s', async (_, disabled_at, blocked) => {
  await addMember(clinic.db, { id: 'rana', created_at: '2020-01-01' });
  await addMember(clinic.db, { id: 'omar', created_at: '2021-01-01', disabled_at });
  const user = await show(null);
  const time = { startsAt: '2026-12-22T10:00:00.000Z', endsAt: '2026-12-22T11:00:00.000Z' };
  await act(async () => openBlockedTimeForm(null, time, false, 'omar'));
  await user.click(await screen.findByTestId('form-save'));
  await waitFor(() => expect(blockedTimeForm$.isOpen.peek()).toBe(false));
  const times = await clinic.db.selectFrom('member_blocked_times').selectAll().execute();
  expect(times).toMatchObject([{ member_id: blocked }]);
});
