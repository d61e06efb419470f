/*
 * Stores the due time of a task that was dragged to another place, and hands back a function that
 * undoes it. Both ways read the due columns first and write them in the same transaction. The undo
 * goes ahead only if the task is still due at the time that the drag gave it.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { CHANGED_SINCE_ERROR, type TakeBack, type TimeChange } from '#/records/schedules/timeChange';
import { UserFacingError } from '#/utils/UserFacingError';
import { dueAt } from './form/taskValues';
import { TASK_GONE_ERROR } from './taskWrites';

type Db = Kysely<ClinicDatabase>;
type Due = ReturnType<typeof dueAt>;
type Change = { taskId: string; change: TimeChange };

const readDue = async (db: Db, taskId: string): Promise<Due> => {
  const due = await db
    .selectFrom('todos')
    .select(['due_at', 'due_is_all_day', 'due_date'])
    .where('id', '=', taskId)
    .executeTakeFirst();
  if (!due) throw new UserFacingError(TASK_GONE_ERROR);
  return due;
};

const writeDue = async (db: Db, taskId: string, due: Due): Promise<void> => {
  await db
    .updateTable('todos')
    .set({ ...due, updated_at: new Date().toISOString() })
    .where('id', '=', taskId)
    .execute();
};

/** Makes a task due at the time to which it was dragged. Returns how to undo that. */
export const submitTaskTimeChange = (db: Db, { taskId, change }: Change): Promise<TakeBack> =>
  db.transaction().execute(async (transaction) => {
    // All three due columns are kept, so that the undo can also restore a task for a whole day.
    const former = await readDue(transaction, taskId);
    await writeDue(transaction, taskId, dueAt(change.to.toISOString()));
    // The undo runs later, when the first transaction has ended, so it opens its own on `db`.
    return () =>
      db.transaction().execute(async (later) => {
        const { due_at, due_is_all_day } = await readDue(later, taskId);
        // Compares instants, not strings, since one instant can be written in several ways. A
        // missing `due_at` parses to NaN, which equals nothing, so it counts as changed.
        const isUnchanged = !due_is_all_day && Date.parse(due_at ?? '') === change.to.getTime();
        if (!isUnchanged) throw new UserFacingError(CHANGED_SINCE_ERROR);
        await writeDue(later, taskId, former);
      });
  });
