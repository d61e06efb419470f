/*
 * Adds and edits tasks through `submitTask` and checks what is stored: the place of new tasks, the
 * merging of reminders with a colleague's changes, and the refusal to edit a deleted task. Each
 * test has its own database, which the function returned by `beforeEach` closes afterwards.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { readReminders } from './form/readReminders';
import type { TaskValues } from './form/taskValues';
import { submitTask } from './submitTask';
import { TASK_GONE_ERROR } from './taskWrites';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  clinic = await openTestDatabase();
  return () => clinic.powersync.close();
});

const tasks = () => clinic.db.selectFrom('todos').selectAll().orderBy('order_key').execute();
const insert = (...rows: Partial<StoredRow<'todos'>>[]) => clinic.insert('todos', ...rows);

/**
 * The cast lets a test give the description alone; the other columns are left out of the insert.
 */
const values = (description: string) => ({ description }) as TaskValues;
const of = { organizationId: 'clinic', createdByMemberId: 'me' };
const remindAt = (id: string, remind_at: string) => ({ id, remind_at, is_all_day: false });

it('puts new tasks before all that are still to do in the clinic', async () => {
  // 'Zz' sorts before 'a0', so the open tasks of this clinic begin as 'a', 'b'. The other two rows
  // are completed or belong to another clinic.
  await insert(
    { id: 'b', organization_id: 'clinic', order_key: 'a0' },
    { id: 'a', organization_id: 'clinic', order_key: 'Zz' },
    { id: 'done', organization_id: 'clinic', order_key: 'Zx', completed_at: 'then' },
    { id: 'elsewhere', organization_id: 'other', order_key: 'Zx' },
  );
  const { taskId: first } = await submitTask(clinic.db, { ...of, values: values('قفازات') });
  const { taskId: second } = await submitTask(clinic.db, { ...of, values: values('تعقيم') });
  const open = (await tasks()).filter((task) => task.organization_id === 'clinic' && !task.completed_at);
  // Each new task goes to the top, so the one added last comes first.
  expect(open.map(({ id }) => id)).toEqual([second, first, 'a', 'b']);
});

it('changes the reminders that were shown, and keeps those that a colleague has added', async () => {
  // With an empty `before`, all three reminders are new and get inserted.
  const { taskId } = await submitTask(clinic.db, {
    ...of,
    values: values('قفازات'),
    reminders: { before: [], after: [remindAt('kept', '1'), remindAt('moved', '2'), remindAt('removed', '3')] },
  });
  const before = await readReminders(clinic.db, taskId);
  // Added after `before` was read, so it is in neither list and the edit leaves it alone.
  await clinic.insert('todo_reminders', { id: 'by-colleague', todo_id: taskId, remind_at: '4', updated_at: 'then' });
  // The user changes this reminder while a colleague deletes it. The edit wins: no row is found to
  // update, so it is inserted again with the new time '5'.
  await clinic.db.deleteFrom('todo_reminders').where('id', '=', 'moved').execute();
  await submitTask(clinic.db, {
    taskId,
    values: {},
    reminders: { before, after: [remindAt('kept', '1'), remindAt('moved', '5'), remindAt('added', '6')] },
  });
  const after = await readReminders(clinic.db, taskId);
  expect(after.map(({ id, remind_at }) => `${id} ${remind_at}`)).toEqual([
    'kept 1',
    'by-colleague 4',
    'moved 5',
    'added 6',
  ]);
});

it('stores nothing for a task that was deleted', async () => {
  const reminders = { before: [], after: [remindAt('late', '1')] };
  // Reading the completion throws before the reminders are reached, so 'late' isn't left behind
  // without a task.
  await expect(submitTask(clinic.db, { taskId: 'gone', values: {}, reminders })).rejects.toThrow(TASK_GONE_ERROR);
  expect(await readReminders(clinic.db, 'gone')).toEqual([]);
});
