import { act, screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { defaultFormValues } from '../filters/calendarFilters';
import { forgetCalendarForms, openTaskForm, taskForm$ } from '../state/calendarForms';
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

it.each([
  ['who works here', null, 'omar'],
  ['who has left', '2026-03-01T09:00:00.000Z', null],
])('assigns a new task to the doctor to whom the calendar is filtered: one %s', async (_, disabled_at, assignee) => {
  await addMember(clinic.db, { id: 'omar', disabled_at });
  const user = await clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <Suspense>
        <CalendarForms
          filters={{ ...defaultFormValues, assignedOrganizationMemberIds: ['omar'] }}
          booking={{ initialValues: NOTHING, clearPatientPreselection: () => {} }}
          anchorDay={new Date()}
        />
      </Suspense>
    </UserProvider>,
  );
  await act(async () => openTaskForm(null));
  await user.type(await screen.findByTestId('task-name'), 'طلب قفازات');
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(taskForm$.isOpen.peek()).toBe(false));
  const tasks = await clinic.db.selectFrom('todos').selectAll().execute();
  expect(tasks).toMatchObject([{ assigned_organization_member_id: assignee }]);
});
