/*
 * Runs the task form against a test clinic with a database: the tests open the layer, type and
 * click as a user would, and then mostly look at the stored rows. Each test gets a new clinic with
 * two members: lina, who is the viewer, and omar. Tests that need a right to be missing add it to
 * `clinic.refused` before they open the form.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isTasksRemindersEnabled$ } from '#/library/flags/featureFlags';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { openTestClinic } from '#test/openTestClinic';
import type { TaskFormRow } from '../taskMetaToRow';
import { TaskFormLayer } from './TaskFormLayer';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;

beforeEach(async () => {
  clinic = await openTestClinic();
  for (const [id, first_name] of [
    ['lina', 'لينا'],
    ['omar', 'عمر'],
  ]) {
    await clinic.insert('user_profiles', { id: `${id}-profile`, user_id: id, first_name });
    // The membership has the same id as the user, so 'lina' and 'omar' can be used as assignees
    // directly.
    await clinic.insert('user_organization_associations', { id, user_id: id, organization_id: 'clinic', roles: '[]' });
  }
});
afterEach(async () => {
  await clinic.close();
  // The flag outlives a single test; left on, it would show the reminders in the next ones.
  isTasksRemindersEnabled$.set(false);
});

const lina = { memberId: 'lina' } as PermissionChecker;
const onClose = vi.fn();
const open = (props: Partial<ComponentProps<typeof TaskFormLayer>> = {}) => {
  // The mock is shared, and `save` expects exactly one call, so calls from earlier tests must be
  // forgotten.
  onClose.mockReset();
  return clinic.show(
    <PermissionCheckerContext value={lina}>
      <TaskFormLayer isOpen onClose={onClose} {...props} />
    </PermissionCheckerContext>,
  );
};
type User = Awaited<ReturnType<typeof open>>;

const GLOVES = {
  id: 'gloves',
  organization_id: 'clinic',
  description: 'طلب قفازات',
  assigned_organization_member_id: null,
  due_at: new Date(2027, 0, 15, 10).toISOString(),
  due_is_all_day: 0,
};
/**
 * The row is stored before the form opens, and the form gets the same values, so both start out
 * alike.
 */
const openStored = async (change: object = {}) => {
  const task = { ...GLOVES, ...change };
  await clinic.insert('todos', task);
  return open({ existingTask: task as unknown as TaskFormRow });
};

const tasks = () => clinic.db.selectFrom('todos').selectAll().execute();
const field = (name: string) => screen.getByTestId<HTMLInputElement>(`task-${name}`);
const retype = async (user: User, name: string, text: string) => {
  await user.clear(field(name));
  if (text) await user.type(field(name), text);
};
/**
 * The click does not wait for the writing. Closing is the sign that the rows can be looked at.
 */
const save = async (user: User) => {
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
};

it('adds a task of one’s own for the day that was chosen', async () => {
  // Made from local parts, so that it is the start of 15 January in any time zone, which is the
  // day that `due_date` must name.
  const dayStart = new Date(2027, 0, 15).toISOString();
  const user = await open({ newTaskDueAt: dayStart, newTaskDueIsAllDay: true });
  expect(screen.queryByTestId('task-completed')).toBeNull();
  // The first try has no name and must end with the message of the required field. The name typed
  // next has spaces around it, which must not be stored.
  await user.click(screen.getByTestId('form-save'));
  await screen.findByText('هذا الحقل إجباريّ');
  await retype(user, 'name', ' طلب قفازات ');
  await save(user);
  expect(await tasks()).toMatchObject([
    {
      description: 'طلب قفازات',
      notes: null,
      assigned_organization_member_id: 'lina',
      due_at: dayStart,
      due_date: '2027-01-15',
      due_is_all_day: 1,
      completed_at: null,
    },
  ]);
});

it('writes only what was changed here', async () => {
  const user = await openStored();
  await retype(user, 'notes', 'مقاس وسط');
  // Changes the row while the form is open. These fields were not touched in the form, so saving
  // must leave them. The texts need not be real dates, since they only have to come through
  // unchanged.
  const byColleague = { completed_at: 'then', due_at: 'later', assigned_organization_member_id: 'omar' };
  await clinic.db.updateTable('todos').set(byColleague).execute();
  await save(user);
  expect(await tasks()).toMatchObject([{ ...byColleague, description: GLOVES.description, notes: 'مقاس وسط' }]);
});

it('adds today to a time without a date, and clears the time together with the date', async () => {
  const user = await open();
  await retype(user, 'due-time', '10:30');
  // The date is filled in by an effect of the form. Which day it is depends on when the test runs,
  // so only its presence is checked.
  await waitFor(() => expect(field('due-date').value).not.toBe(''));
  await retype(user, 'due-date', '15/1/2027');
  expect(field('due-time').value).toContain('10:30');
  await retype(user, 'due-date', '');
  // Typing the name also takes the focus off the date. Until then the time stays, since an empty
  // date may be about to be retyped.
  await retype(user, 'name', 'قفازات');
  expect(field('due-time').value).toBe('');
  await save(user);
  expect(await tasks()).toMatchObject([{ due_at: null, due_date: null, due_is_all_day: 0 }]);
});

it('puts an overdue task off to a coming day, typed without its year', async () => {
  // Today is 22 December 2026, so '8/1' has to mean 8 January 2027, although the stored date is in
  // 2026. The time, ten o'clock, is kept.
  vi.setSystemTime('2026-12-22T09:00:00.000Z');
  const user = await openStored({ due_at: new Date(2026, 2, 1, 10).toISOString() });
  await retype(user, 'due-date', '8/1');
  await save(user);
  expect(await tasks()).toMatchObject([{ due_at: new Date(2027, 0, 8, 10).toISOString() }]);
});

// The viewer is lina. Omar can be given the task without the right to add one's own; lina cannot,
// so nobody gets it. Without the right to add tasks for others, the task meant for omar falls back
// to lina.
it.each([
  ['own_tasks', 'omar', 'omar'],
  ['own_tasks', 'lina', null],
  ['non_own_tasks', 'omar', 'lina'],
])('without the right to add %s, assigns a task meant for %s to %s', async (refused, meantFor, given) => {
  clinic.refused.add(`${refused}.add`);
  const user = await open({ newTaskAssigneeId: meantFor });
  // The field is missing only if tasks may not be assigned to others.
  expect(screen.queryByTestId('task-assignee') === null).toBe(refused === 'non_own_tasks');
  await retype(user, 'name', 'قفازات');
  await save(user);
  expect(await tasks()).toMatchObject([{ assigned_organization_member_id: given }]);
});

it('shows a task to those who may not change it', async () => {
  // The stored task has no assignee, and still the right over tasks that are not one's own decides
  // here.
  clinic.refused.add('non_own_tasks.edit');
  await openStored();
  await screen.findByText('ليس لديك صلاحية لتعديل هذه المهمة');
  expect(field('name').readOnly).toBe(true);
  expect(screen.queryByTestId('form-save')).toBeNull();
});

it('closes once the task was deleted', async () => {
  const user = await openStored();
  // The first button only asks; the one in the question deletes.
  await user.click(screen.getByRole('button', { name: 'حذف' }));
  await user.click(await screen.findByRole('button', { name: 'حذف المهمة' }));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(await tasks()).toEqual([]);
});

const reminders = async () =>
  (await clinic.db.selectFrom('todo_reminders').select('id').orderBy('id').execute()).map(({ id }) => id);
const addReminders = async () => {
  for (const [id, day] of [
    ['first', 14],
    ['second', 15],
  ] as const) {
    const remind_at = new Date(2027, 0, day, 9).toISOString();
    await clinic.insert('todo_reminders', { id, todo_id: 'gloves', remind_at, is_all_day: 0 });
  }
};

it('keeps reminders that are not shown', async () => {
  // The flag is off, so the form never reads these rows. Saving must not take their absence for a
  // deletion.
  await addReminders();
  const user = await openStored();
  await retype(user, 'notes', 'مقاس وسط');
  await save(user);
  expect(await reminders()).toEqual(['first', 'second']);
});

it('changes reminders that are shown', async () => {
  await addReminders();
  isTasksRemindersEnabled$.set(true);
  const user = await openStored();
  // Waits until the stored reminders have been read. They are sorted by time, so the first button
  // belongs to 'first', on 14 January.
  await user.click((await screen.findAllByRole('button', { name: 'حذف التذكير' }))[0] as HTMLElement);
  await user.click(screen.getByRole('button', { name: 'إضافة تذكير' }));
  await save(user);
  const kept = await reminders();
  // The added reminder has a generated id, so it is only counted.
  expect(kept).toHaveLength(2);
  expect(kept).toContain('second');
});
