import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { UserFacingError } from '#/utils/UserFacingError';

type Db = Kysely<ClinicDatabase>;
type Completion = { taskId: string; isCompleted: boolean };

export const TASK_GONE_ERROR = 'لم يُحفظ التغيير: حُذفت هذه المهمة في هذه الأثناء، أو لم تعد متاحة لك.';

/** When a stored task was completed; null for one that is open. */
export const readCompletion = async (db: Db, taskId: string): Promise<string | null> => {
  const task = await db.selectFrom('todos').select('completed_at').where('id', '=', taskId).executeTakeFirst();
  if (!task) throw new UserFacingError(TASK_GONE_ERROR);
  return task.completed_at;
};

/** The change that completes or reopens a task. One that a colleague has completed already keeps their time. */
export const completionChange = (completedAt: string | null, isCompleted: boolean, now: string) =>
  Boolean(completedAt) === isCompleted ? {} : { completed_at: isCompleted ? now : null };

/** Completes or reopens a task. */
export const setTaskCompletion = (db: Db, { taskId, isCompleted }: Completion): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const now = new Date().toISOString();
    const change = completionChange(await readCompletion(transaction, taskId), isCompleted, now);
    if (!('completed_at' in change)) return;
    await transaction
      .updateTable('todos')
      .set({ ...change, updated_at: now })
      .where('id', '=', taskId)
      .execute();
  });

export const deleteTask = async (db: Db, taskId: string): Promise<void> => {
  await db.deleteFrom('todos').where('id', '=', taskId).execute();
};
