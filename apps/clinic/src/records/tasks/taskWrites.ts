import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Db = Kysely<ClinicDatabase>;
type Completion = { taskId: string; isCompleted: boolean };

export const TASK_GONE_ERROR = 'لم يُحفظ التغيير: حُذفت هذه المهمة في هذه الأثناء، أو لم تعد متاحة لك.';

/** Ticks a task off, or takes that back. One that a colleague ticked off first keeps their time. */
export const submitTaskCompletion = (db: Db, { taskId, isCompleted }: Completion): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const task = await transaction
      .selectFrom('todos')
      .select('completed_at')
      .where('id', '=', taskId)
      .executeTakeFirst();
    if (!task) throw new Error(TASK_GONE_ERROR);
    if (Boolean(task.completed_at) === isCompleted) return;
    const now = new Date().toISOString();
    await transaction
      .updateTable('todos')
      .set({ completed_at: isCompleted ? now : null, updated_at: now })
      .where('id', '=', taskId)
      .execute();
  });

export const deleteTask = async (db: Db, taskId: string): Promise<void> => {
  await db.deleteFrom('todos').where('id', '=', taskId).execute();
};
