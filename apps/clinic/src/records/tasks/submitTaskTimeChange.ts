import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { TASK_GONE_ERROR } from './taskWrites';

type Options = { taskId: string; dueAt: Date };

/** Makes a task due at another time; its reminders stay where they are. */
export const submitTaskTimeChange = (db: Kysely<ClinicDatabase>, { taskId, dueAt }: Options): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const task = await transaction.selectFrom('todos').select('id').where('id', '=', taskId).executeTakeFirst();
    if (!task) throw new Error(TASK_GONE_ERROR);
    await transaction
      .updateTable('todos')
      .set({
        due_at: dueAt.toISOString(),
        // A colleague may have made it due on a whole day meanwhile.
        due_is_all_day: 0,
        due_date: null,
        updated_at: new Date().toISOString(),
      })
      .where('id', '=', taskId)
      .execute();
  });
