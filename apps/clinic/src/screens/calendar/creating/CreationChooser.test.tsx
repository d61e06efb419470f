/*
 * Renders the chooser for a selected span in a test clinic and checks which of its outcomes
 * follows from the rights, the lane and the filter: a menu, a form opened at once, a blocked time
 * stored at once, or the bare selection. Rights, viewer and forms live in global observables, so
 * `selectIn` sets the rights before it renders, and the hooks below reset all of them between
 * tests. Several tests show the same element again, because a selection that has been used must
 * not ask or open anything twice.
 */
import type { Observable } from '@legendapp/state';
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { StrictMode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DayAxisProvider } from '#/components/calendar/calendarContext';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import type { TasksPermissions } from '#/records/tasks/tasksPermissions';
import { openTestClinic } from '#test/openTestClinic';
import { NOBODY } from '../people/doctorLanes';
import { appointmentForm$, blockedTimeForm$, forgetCalendarForms, taskForm$ } from '../state/calendarForms';
import { calendarRights$, NO_RIGHTS } from '../state/calendarRights';
import { CreationChooser, ShownDoctorsContext } from './CreationChooser';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  viewerMemberId$.set('me');
});
// A form left open would suppress the chooser of the next test, as `isFormOpen` looks at all three
// forms.
afterEach(async () => {
  await clinic.close();
  viewerMemberId$.set(null);
  calendarRights$.set(NO_RIGHTS);
  forgetCalendarForms();
  shownIds = null;
});

/**
 * Months count from 0, so the axis begins on 19 December. Day 3 of the span in `selectIn` is
 * therefore 22 December, the day of `startsAt` and `endsAt`.
 */
const axis = contiguousDayAxis(new Date(2026, 11, 19), 7);
const startsAt = new Date(2026, 11, 22, 10).toISOString();
const endsAt = new Date(2026, 11, 22, 11).toISOString();

const onCreationCancel = vi.fn();
/** The doctors to whom the calendar is filtered. */
let shownIds: string[] | null = null;
/**
 * Builds a new `timeSpan` object on each call. The chooser remembers used selections by object
 * identity, so each call is a fresh selection, while showing the returned `chooser` again repeats
 * the same one. The cancel mock is reset first, so that its calls count from this selection on.
 */
const selectIn = async (lane: string | undefined, ...can: (keyof typeof NO_RIGHTS)[]) => {
  onCreationCancel.mockReset();
  // Unlike the other rights, `tasks` is an object or null. It comes last in the spread below, to
  // replace the `true` that the list of names would give it.
  const tasks = can.includes('tasks') ? ({ canAddNonOwn: true } as TasksPermissions) : null;
  calendarRights$.set({ ...NO_RIGHTS, ...Object.fromEntries(can.map((right) => [right, true])), tasks });
  const times = { start: { day: 3, hours: 10, minutes: 0 }, end: { day: 3, hours: 11, minutes: 0 } };
  const timeSpan = { ...times, isDrawn: true, lane };
  // Strict mode runs effects twice on mount. The second run finds the span in `used`, so a sole
  // kind is still created only once.
  const chooser = (
    <StrictMode>
      <DayAxisProvider axis={axis}>
        <ShownDoctorsContext value={shownIds}>
          <CreationChooser timeSpan={timeSpan} columnIndex={3} onCreationCancel={onCreationCancel} />
        </ShownDoctorsContext>
      </DayAxisProvider>
    </StrictMode>
  );
  return { user: await clinic.show(chooser), chooser };
};
const select = (...can: (keyof typeof NO_RIGHTS)[]) => selectIn(undefined, ...can);
const blockedTimes = () => clinic.db.selectFrom('member_blocked_times').selectAll().execute();

it('asks what to create in the selected time, and creates nothing if the menu is closed', async () => {
  const { user } = await select('canAddAppointments', 'canAddTasks');
  const items = (await screen.findAllByRole('menuitem')).map((item) => item.textContent);
  expect(items).toEqual(['موعد جديد', 'مهمة جديدة']);
  await user.keyboard('{Escape}');
  // Closing reports the cancellation in a microtask, to let a choice arrive first, so the call has
  // to be awaited.
  await waitFor(() => expect(onCreationCancel).toHaveBeenCalledOnce());
  expect([appointmentForm$, taskForm$].map((form$) => form$.isOpen.peek())).toEqual([false, false]);
});

it('keeps the selection behind the form of an appointment, and opens the form only once', async () => {
  const { user, chooser } = await select('canAddAppointments', 'canAddTasks');
  await user.click(await screen.findByText('موعد جديد'));
  expect(appointmentForm$.peek()).toEqual({
    isOpen: true,
    appointment: { starts_at: startsAt, ends_at: endsAt },
    isDurationSet: true,
  });
  expect(onCreationCancel).not.toHaveBeenCalled();
  // With the form closed, `isSuppressed` no longer hides the menu. Only the entry in `used` keeps
  // it from coming back for the same span.
  act(() => appointmentForm$.isOpen.set(false));
  await clinic.show(chooser);
  expect(screen.queryByRole('menu')).toBeNull();
  expect(appointmentForm$.isOpen.peek()).toBe(false);
});

// Each list has one right to create and one to do so for colleagues. Without the second, the
// chooser would ask first in the lane of samer, and no form would open by itself.
it.each<[string, { memberId: Observable<string | undefined> }, (keyof typeof NO_RIGHTS)[]]>([
  ['an appointment', appointmentForm$, ['canAddAppointments', 'canBlockOthers']],
  ['a task', taskForm$, ['canAddTasks', 'tasks']],
  ['time without appointments', blockedTimeForm$, ['canAddBlockedTimes', 'canBlockOthers']],
])('opens the form of %s for the doctor in whose lane the time lies', async (_, form$, rights) => {
  await selectIn('samer', ...rights);
  expect(form$.memberId.peek()).toBe('samer');
  // The form from the first lane must not be open any more, or the second chooser would wait
  // behind it.
  act(forgetCalendarForms);
  // The lane of `NOBODY` is no colleague's, and `useCreate` turns it into an undefined member.
  await selectIn(NOBODY, ...rights);
  expect(form$.memberId.peek()).toBeUndefined();
});

it('opens the form at once where the user may add only one kind', async () => {
  const { chooser } = await select('canAddTasks');
  expect(taskForm$.peek()).toMatchObject({ isOpen: true, existingTask: null, dueAt: startsAt });
  // Only an appointment keeps its selection. For a task it is dropped as the form opens.
  expect(onCreationCancel).toHaveBeenCalledOnce();
  // Closing the form renders the chooser again, and its effect runs after every render. The span
  // in `used` stops it from opening a second form.
  act(() => taskForm$.isOpen.set(false));
  await clinic.show(chooser);
  expect(taskForm$.isOpen.peek()).toBe(false);
});

it('opens the form of a blocked time for users who may block the time of others', async () => {
  await select('canAddBlockedTimes', 'canBlockOthers');
  expect(blockedTimeForm$.peek()).toMatchObject({ isOpen: true, existing: null, prefill: { startsAt, endsAt } });
  // With `canBlockOthers` the doctor is still to be chosen in the form, so nothing may be stored
  // yet.
  expect(await blockedTimes()).toEqual([]);
});

it("blocks the viewer's own time at once for users who may not, but never the clinic's", async () => {
  await select('canAddBlockedTimes');
  // The row is written without anybody awaiting it, so the table is read until it appears.
  await waitFor(async () =>
    expect(await blockedTimes()).toMatchObject([
      {
        member_id: 'me',
        organization_id: 'clinic',
        starts_at: startsAt,
        ends_at: endsAt,
        start_date: null,
        reason: null,
      },
    ]),
  );
  // Without a viewer there is no member to store, and a row without one would close the whole
  // clinic. The selection is cancelled all the same, but the table keeps its single row from
  // before.
  act(() => viewerMemberId$.set(null));
  await select('canAddBlockedTimes');
  expect(onCreationCancel).toHaveBeenCalledOnce();
  expect(await blockedTimes()).toHaveLength(1);
  expect(blockedTimeForm$.isOpen.peek()).toBe(false);
});

it("says where a colleague's time is selected what can only be the viewer's own, also if it is the only kind", async () => {
  const itemsIn = async (lane: string | undefined, ...can: (keyof typeof NO_RIGHTS)[]) => {
    // Menus of earlier selections stay open, as nothing was chosen in them. Their items would be
    // found together with the new ones.
    cleanup();
    await selectIn(lane, ...can);
    return (await screen.findAllByRole('menuitem')).map((item) => item.textContent);
  };
  const all = ['canAddAppointments', 'canAddTasks', 'canAddBlockedTimes'] as const;
  const own = ['موعد جديد في جدولك', 'مهمة جديدة في جدولك', 'فترة بلا مواعيد في جدولك'];
  expect(await itemsIn('samer', ...all)).toEqual(own);
  // A single kind normally opens its form at once. Here the menu appears nevertheless, since the
  // appointment would land in the viewer's own schedule and not in that of samer.
  expect(await itemsIn('samer', 'canAddAppointments')).toEqual(own.slice(0, 1));
  expect(appointmentForm$.isOpen.peek()).toBe(false);
  const plain = ['موعد جديد', 'مهمة جديدة', 'فترة بلا مواعيد'];
  expect(await itemsIn('samer', ...all, 'canBlockOthers', 'tasks')).toEqual(plain);
  expect(await itemsIn('me', ...all)).toEqual(plain);
  expect(await itemsIn(NOBODY, ...all)).toEqual(plain);
  expect(await itemsIn(undefined, ...all)).toEqual(plain);
  // Without lanes the filter decides: the time counts as a colleague's if doctors are chosen and
  // the viewer isn't among them.
  for (const [ids, expected] of [
    [['samer'], own],
    [['samer', 'lina'], own],
    [['samer', 'me'], plain],
  ] as const) {
    shownIds = [...ids];
    expect(await itemsIn(undefined, ...all)).toEqual(expected);
  }
});

it('only shows the selection to users who may add nothing', async () => {
  // Without kinds there is neither a menu nor a sole kind for the effect, so only the selected
  // time is drawn.
  await select();
  expect(screen.queryByRole('menu')).toBeNull();
  expect(onCreationCancel).not.toHaveBeenCalled();
});
