/*
 * Drives the calendar's forms as a user would and compares the stored rows and toasts with what
 * each case expects. A test fills the clinic, renders the forms with `show`, opens one through the
 * shared state of `calendarForms`, and saves it. The tables of cases cover for whom a new task or
 * absence is meant, and when a saved visit is confirmed by a toast. That state, the toasts and the
 * workspace focus outlive a rendering, so they are reset after each test.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { REQUIRED_ERROR } from '#/components/forms/validators';
import { toasts$ } from '#/components/toast';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { calendarWorkspace$, clearWorkspaceFocus } from '#/records/treatments/workspace/calendarWorkspace';
import { pause } from '#/utils/pause';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { type AppointmentFilters, defaultFormValues } from '../filters/calendarFilters';
import {
  blockedTimeForm$,
  forgetCalendarForms,
  openAppointmentForm,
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
  // Before the next test renders, the forms must be closed again: one left open would appear there
  // at once.
  forgetCalendarForms();
  toasts$.set([]);
  clearWorkspaceFocus();
  await clinic.close();
});

/**
 * The calendar was opened for nobody in particular, so only lanes and filters can preset a doctor.
 */
const NOTHING = { patient_profile_id: null, treatment_id: null, assigned_organization_member_id: null };
const show = (filters: Partial<AppointmentFilters>, isAgenda = false) =>
  clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <Suspense>
        <CalendarForms
          filters={{ ...defaultFormValues, ...filters }}
          isAgenda={isAgenda}
          booking={{ initialValues: NOTHING, clearPatientPreselection: () => {} }}
          anchorDay={new Date()}
        />
      </Suspense>
    </UserProvider>,
  );

// Each case gives the doctor's `disabled_at` and the expected assignee. With a date, `unlessLeft`
// turns the filtered id into null and the task is stored without an assignee.
it.each([
  ['who works here', null, 'omar'],
  ['who has left', '2026-03-01T09:00:00.000Z', null],
])('assigns a new task to the doctor to whom the calendar is filtered: one %s', async (_, disabled_at, assignee) => {
  await addMember(clinic.db, { id: 'omar', disabled_at });
  const user = await show({ assignedOrganizationMemberIds: ['omar'] });
  await act(async () => openTaskForm(null));
  await user.type(await screen.findByTestId('task-name'), 'طلب قفازات');
  await user.click(screen.getByTestId('form-save'));
  // The form closes after saving, so the table is read only then.
  await waitFor(() => expect(taskForm$.isOpen.peek()).toBe(false));
  const tasks = await clinic.db.selectFrom('todos').selectAll().execute();
  expect(tasks).toMatchObject([{ assigned_organization_member_id: assignee }]);
});

const LEFT = '2026-03-01T09:00:00.000Z';

// Each case gives where the doctor comes from, and who is blocked in the end. The lane goes before
// the filter; with neither, the form proposes someone itself.
it.each<[string, { lane?: string; filter?: string[]; disabled_at?: string }, string]>([
  ['of the doctor in whose lane it was selected', { lane: 'omar' }, 'omar'],
  ['of the doctor to whom the calendar is filtered', { filter: ['omar'] }, 'omar'],
  ['of the one who is proposed', {}, 'rana'],
  ['of one who is asked for, if the lane’s doctor has left', { lane: 'omar', disabled_at: LEFT }, 'rana'],
  ['of one who is asked for, if the filter’s doctor has left', { filter: ['omar'], disabled_at: LEFT }, 'rana'],
])('blocks the time %s', async (_, { lane, filter = [], disabled_at }, blocked) => {
  // `rana` was added a year before `omar` and is the one expected where nobody is preset.
  await addMember(clinic.db, { id: 'rana', created_at: '2020-01-01' });
  await addMember(clinic.db, { id: 'omar', created_at: '2021-01-01', disabled_at });
  const user = await show({ assignedOrganizationMemberIds: filter });
  const time = { startsAt: '2026-12-22T10:00:00.000Z', endsAt: '2026-12-22T11:00:00.000Z' };
  await act(async () => openBlockedTimeForm(null, time, false, lane));
  await user.click(await screen.findByTestId('form-save'));
  // For a doctor who has left, `CalendarForms` passes no member and sets `isMemberAsked`. The
  // first save therefore stops at the required field; Enter picks a member there, and the second
  // save goes through.
  if (disabled_at) {
    await screen.findByText(REQUIRED_ERROR);
    await user.click(screen.getByTestId('blocked-time-member'));
    await user.keyboard('{Enter}');
    await user.click(screen.getByTestId('form-save'));
  }
  await waitFor(() => expect(blockedTimeForm$.isOpen.peek()).toBe(false));
  const times = await clinic.db.selectFrom('member_blocked_times').selectAll().execute();
  expect(times).toMatchObject([{ member_id: blocked }]);
});

const NEW = /^حُجز الموعد: سامر، /;
// Each case gives the expected toast, or null for none, then the filters and how the form is used.
// With an `id` a stored visit is edited, without one a new visit is made. The visit is scheduled,
// so a filter for completed ones hides it.
it.each<[string, RegExp | null, Partial<AppointmentFilters>, { isAgenda?: boolean; time?: string; id?: string }]>([
  ['selected in the grid', null, {}, {}],
  ['hidden by a filter', NEW, { statuses: ['completed'] }, {}],
  ['somewhere in the list', NEW, {}, { isAgenda: true }],
  ['at another time', NEW, {}, { time: '16:00' }],
  ['edited in its place', null, {}, { id: 'visit' }],
  ['moved', /^نُقل الموعد إلى /, {}, { id: 'visit', time: '16:00' }],
])('confirms a saved visit, and leads to it, unless it is in sight: %s', async (_, text, filters, given) => {
  // Months count from zero: `at(10)` is 10:00 local time on 5 January 2027.
  const at = (hour: number) => new Date(2027, 0, 5, hour).toISOString();
  const visit = { patient_profile_id: 'samer', starts_at: at(10), ends_at: at(11), status: 'scheduled' };
  await clinic.insert('patient_profiles', { id: 'samer', organization_id: 'clinic', first_name: 'سامر' });
  if (given.id) await clinic.insert('patient_appointments', { id: given.id, ...visit });
  const user = await show(filters, given.isAgenda);
  // The id alone makes the form read the stored row. A new visit gets its patient and times from
  // here instead, as if selected in the grid.
  await act(async () => openAppointmentForm(given.id ? { id: given.id } : visit));
  const time = await screen.findByTestId('appointment-time');
  if (given.time) {
    await user.clear(time);
    await user.type(time, given.time);
  }
  await user.type(screen.getByTestId('appointment-notes'), 'ألم');
  await user.click(screen.getByTestId('form-save'));
  // Wait for the row before looking at the toasts. The start is 16:00 where a time was typed,
  // otherwise still 10:00.
  await waitFor(async () => {
    const [row] = await clinic.db.selectFrom('patient_appointments').selectAll().execute();
    expect(row).toMatchObject({ notes: 'ألم', starts_at: at(given.time ? 16 : 10) });
  });
  if (!text) {
    // A toast that must not come can't be waited for, so give it 50 ms to appear.
    await pause(50);
    return expect(toasts$.peek()).toEqual([]);
  }
  await waitFor(() => expect(toasts$.peek()).toMatchObject([{ text: expect.stringMatching(text) }]));
  toasts$.peek()[0]?.action?.onPress();
  // A new visit gets its id on saving, so it is read from the table to compare it with the one the
  // toast leads to.
  const [stored] = await clinic.db.selectFrom('patient_appointments').select('id').execute();
  expect(calendarWorkspace$.focusedAppointmentId.peek()).toBe(stored?.id);
});
