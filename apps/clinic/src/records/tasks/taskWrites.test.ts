/*
 * Completes, reopens and deletes tasks in a test database that starts with one open and one
 * completed task. The tests read `completed_at` and `updated_at` back, as these show whether a row
 * was written at all.
 */
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { deleteTask, setTaskCompletion, TASK_GONE_ERROR } from './taskWrites';

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
beforeEach(async () => {
  const opened = await openTestDatabase();
  db = opened.db;
  await db
    .insertInto('todos')
    .values([
      { id: 'open', description: 'طلب قفازات' },
      { id: 'done', description: 'تعقيم الأجهزة', completed_at: '2026-12-01T08:00:00.000Z', updated_at: 'then' },
    ] as never)
    .execute();
  return () => opened.powersync.close();
});

const task = (id: string) =>
  db.selectFrom('todos').select(['completed_at', 'updated_at']).where('id', '=', id).executeTakeFirst();

it('completes a task, and reopens it', async () => {
  await setTaskCompletion(db, { taskId: 'open', isCompleted: true });
  const ticked = await task('open');
  // The exact time isn't known, so one within the last minute will do. If nothing was stored, the
  // empty string parses to NaN and the check fails.
  expect(Date.parse(ticked?.completed_at ?? '')).toBeGreaterThan(Date.now() - 60_000);
  expect(ticked?.updated_at).toBe(ticked?.completed_at);
  await setTaskCompletion(db, { taskId: 'open', isCompleted: false });
  expect(await task('open')).toMatchObject({ completed_at: null });
});

it('keeps the time at which a colleague has completed a task', async () => {
  const before = await task('done');
  await setTaskCompletion(db, { taskId: 'done', isCompleted: true });
  // `updated_at` is still 'then', too: completing a completed task writes nothing.
  expect(await task('done')).toEqual(before);
});

it('reports that a task was deleted', async () => {
  await deleteTask(db, 'open');
  expect(await task('open')).toBeUndefined();
  // The completion is read before the update, and that read throws when the row is gone.
  await expect(setTaskCompletion(db, { taskId: 'open', isCompleted: true })).rejects.toThrow(TASK_GONE_ERROR);
});
