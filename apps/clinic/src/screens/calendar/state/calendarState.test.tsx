/*
 * Checks how the viewer's rights, the calendar's forms and the press handlers of items work
 * together. `as` wraps children in the providers for a clinic and a set of grants, `Bridge` runs
 * the publishing hook inside them, and `open` presses an item as such a user. The results are read
 * from the observables of the modules under test. These outlive a single test, so the hooks below
 * set the viewer before each one and clear viewer and forms after it.
 */
import { AbilityChecker, PermissionChecker, permissionOf, type ResourceMap } from '@quorvelane/domain/permissions';
import { render, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import {
  BLOCKED_BLOCK_COLOR,
  type CalendarItemMeta,
  TASK_BLOCK_COLOR,
} from '#/records/appointments/block/calendarItem';
import {
  appointmentForm$,
  blockedTimeForm$,
  closeTaskForm,
  externalEventInfo$,
  forgetCalendarForms,
  openTaskForm,
  taskForm$,
} from './calendarForms';
import { calendarRights$, taskGatesOf } from './calendarRights';
import { useItemOpener } from './useItemOpener';
import { usePublishCalendarState } from './usePublishCalendarState';

// The same id as `memberId` in `as`, so that items of `ofMember('me')` count as the viewer's own.
beforeEach(() => viewerMemberId$.set('me'));
afterEach(() => {
  viewerMemberId$.set(null);
  forgetCalendarForms();
});

type Viewer = { clinic?: string; granted: readonly string[] | null };

/** Renders as a user with these rights; null for one who is no member. */
const as = ({ clinic = 'homs', granted }: Viewer, children: ReactNode) => {
  // Grants on the same resource are merged. A plain assignment would keep only the last action, so
  // that `own_tasks.add` would displace `own_tasks.edit`.
  const resolved: ResourceMap = {};
  for (const { on, action } of (granted ?? []).map(permissionOf)) resolved[on] = { ...resolved[on], [action]: true };
  const member = { userId: 'user', orgId: clinic, memberId: 'me', resolved, roles: [], orgLock: null };
  // Only null means no member: an empty list is truthy and still gets a checker, one that grants
  // nothing.
  const permission = granted && new PermissionChecker(member);
  return (
    <OrganizationProvider value={{ organizationId: clinic } as OrganizationContextValue}>
      <PermissionCheckerContext value={permission}>
        <AbilityCheckerProvider value={new AbilityChecker({ permission, connectivity: null })}>
          {children}
        </AbilityCheckerProvider>
      </PermissionCheckerContext>
    </OrganizationProvider>
  );
};

/**
 * Renders nothing. Since `rerender` keeps it mounted, new grants or another clinic reach the hook
 * as changed dependencies, and its effects clean up as they would in the app.
 */
const Bridge = () => {
  usePublishCalendarState();
  return null;
};
const mayNothing = { canAddAppointments: false, canAddTasks: false, canAddBlockedTimes: false, canBlockOthers: false };

it('publishes the viewer’s rights, and none once they are no member or the calendar is unmounted', () => {
  const { rerender, unmount } = render(
    as({ granted: ['own_appointments.add', 'own_tasks.edit', 'own_tasks.add'] }, <Bridge />),
  );
  // No grant names blocked times: that right follows `canAddAppointments`. `canBlockOthers` stays
  // false, as the grant covers only the viewer's own appointments.
  expect(calendarRights$.peek()).toMatchObject({
    ...mayNothing,
    canAddAppointments: true,
    canAddTasks: true,
    canAddBlockedTimes: true,
  });
  // `own_tasks.edit` covers the viewer's task but not one without an assignee.
  expect([taskGatesOf('me').canEdit, taskGatesOf(null).canEdit]).toEqual([true, false]);
  // The cleanup of the former effect resets the rights, and the effect then returns early for
  // someone who is no member.
  rerender(as({ granted: null }, <Bridge />));
  expect(calendarRights$.peek()).toMatchObject(mayNothing);
  rerender(as({ granted: ['non_own_appointments.add'] }, <Bridge />));
  expect(calendarRights$.canBlockOthers.peek()).toBe(true);
  unmount();
  expect(calendarRights$.peek()).toMatchObject(mayNothing);
  // Without published task rights, even the viewer's own task can't be edited.
  expect(taskGatesOf('me')).toEqual({ canEdit: false, canDelete: false });
});

it('keeps a form’s content while it closes, but clears it for another clinic', () => {
  const { rerender } = render(as({ granted: [] }, <Bridge />));
  openTaskForm(null, '2026-12-22T08:00:00.000Z');
  closeTaskForm();
  expect(taskForm$.peek()).toMatchObject({ isOpen: false, dueAt: '2026-12-22T08:00:00.000Z' });
  // A new `organizationId` runs the cleanup that clears the forms. Closing alone has left `dueAt`
  // in place.
  rerender(as({ clinic: 'hama', granted: [] }, <Bridge />));
  expect(taskForm$.peek()).toMatchObject({ isOpen: false, dueAt: null });
});

/**
 * Seven columns from 19 to 25 December 2026, so day index 3 is the 22nd and index 4 the 23rd.
 */
const axis = contiguousDayAxis(new Date(2026, 11, 19), 7);
/**
 * Finds the handler of an item, calls it if there is one, and returns whether there was. The item
 * spans from midnight of the 22nd to midnight of the 23rd.
 */
const open = (meta: CalendarItemMeta, granted: readonly string[] = []) => {
  const { result } = renderHook(useItemOpener, { wrapper: ({ children }) => as({ granted }, children) });
  const day = { hours: 0, minutes: 0 };
  const opener = result.current({ id: 'one', start: { day: 3, ...day }, end: { day: 4, ...day }, meta }, axis);
  opener?.();
  return opener !== null;
};

const ofMember = (id: string | null) => ({ assigned_organization_member_id: id, assigned_doctor_user_id: null });
/**
 * A blocked time assigned to this member; with null it belongs to the whole clinic.
 */
const leaveOf = (id: string | null): CalendarItemMeta => ({
  type: 'member-blocked',
  id: 'leave',
  assignee_name: null,
  starts_at: null,
  ends_at: null,
  start_date: null,
  reason: null,
  is_all_day: true,
  color: BLOCKED_BLOCK_COLOR,
  ...ofMember(id),
});
const EDIT_OWN = ['own_appointments.edit'];

// Appointments open even without any grant, since the opener asks for no right there. Blocked
// times need the right to edit, which `own_appointments.edit` gives only for the viewer's own.
it.each<[string, CalendarItemMeta, string[], boolean]>([
  ["the viewer's appointment", { id: 'a', ...ofMember('me') }, EDIT_OWN, true],
  ["a colleague's appointment, read-only", { id: 'a', ...ofMember('omar') }, [], true],
  ["the viewer's leave", leaveOf('me'), EDIT_OWN, true],
  ["a colleague's leave", leaveOf('omar'), EDIT_OWN, false],
  ["the clinic's closure", leaveOf(null), EDIT_OWN, false],
])('opens %s only where the viewer may', (_, meta, granted, isOpened) => {
  expect(open(meta, granted)).toBe(isOpened);
  // Checks the forms too, as a handler that opens nothing would pass the line above. This relies
  // on the forms being cleared after each case.
  expect(appointmentForm$.isOpen.peek() || blockedTimeForm$.isOpen.peek()).toBe(isOpened);
});

it('keeps only the id of a stored appointment', () => {
  open({ id: 'a', notes: 'جلسة أولى', ...ofMember('me') }, EDIT_OWN);
  expect(appointmentForm$.appointment.peek()).toEqual({ id: 'a' });
});

it('opens a task with its due date, also for users who may not edit it', () => {
  open({
    type: 'task',
    id: 'call',
    description: 'الاتصال بالمخبر',
    notes: null,
    completed_at: null,
    due_at: '2026-12-21T22:00:00.000Z',
    due_date: '2026-12-22',
    due_is_all_day: true,
    color: TASK_BLOCK_COLOR,
    ...ofMember(null),
  });
  // The item's boolean `due_is_all_day` arrives in the form as the number 1, as in a stored row.
  expect(taskForm$.existingTask.peek()).toMatchObject({ id: 'call', due_date: '2026-12-22', due_is_all_day: 1 });
});

it('opens an external event with its times', () => {
  open({
    type: 'calendar-event-remote',
    id: 'fair',
    user_id: null,
    user_external_calendar_id: null,
    title: 'معرض الأجهزة',
    status: null,
    is_all_day: true,
  });
  // The times come from the item's place on the axis, as its `meta` has none: local midnight of
  // days 3 and 4.
  expect(externalEventInfo$.peek()).toMatchObject({
    isOpen: true,
    startsAt: new Date(2026, 11, 22).toISOString(),
    endsAt: new Date(2026, 11, 23).toISOString(),
  });
});
