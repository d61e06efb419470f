/*
 * Stores a new or edited task and its reminders in one transaction, so that a failure leaves
 * neither half behind. A given `taskId` means an edit; without one an id is created and the task
 * goes before the clinic's open ones. Reminders come last, since an edit must first find that the
 * task still exists. They are saved as the difference between what was shown and what the user
 * made of it.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { toDbBool } from '#/library/data/dbHelpers';
import { keyBefore } from '#/library/lists/paging/orderKeys';
import { createId } from '#/utils/createId';
import { isSameContent } from '#/utils/isSameContent';
import type { TaskReminder, TaskValues } from './form/taskValues';
import { completionChange, readCompletion } from './taskWrites';

type Db = Kysely<ClinicDatabase>;
type Reminders = {
  /** The reminders when editing began. Those that colleagues have added since are kept. */
  before: readonly TaskReminder[];
  /**
   * The reminders as they should be now, matched with those in `before` by their id.
   */
  after: readonly TaskReminder[];
};
type Options = {
  /** In an edit, missing columns stay as they are. The columns of the due date must come together. */
  values: Partial<TaskValues>;
  /**
   * If it is missing, an edit leaves the completion as it is, and a new task is open.
   */
  isCompleted?: boolean;
  reminders?: Reminders;
} & ({ taskId: string } | { taskId?: undefined; organizationId: string; createdByMemberId: string | null });

/** The key that puts a task before all open ones. */
const firstOrderKey = async (db: Db, organizationId: string) => {
  // An aggregate gives one row even when no task matches, so this doesn't throw for a clinic
  // without open tasks: `first` is null then.
  const { first } = await db
    .selectFrom('todos')
    .select(({ fn }) => fn.min('order_key').as('first'))
    .where('organization_id', '=', organizationId)
    .where('completed_at', 'is', null)
    .executeTakeFirstOrThrow();
  return keyBefore(first);
};

const saveReminders = async (db: Db, taskId: string, { before, after }: Reminders, now: string) => {
  // Only what was shown and is now missing gets deleted. Deleting whatever isn't in `after` would
  // also remove reminders that a colleague has added meanwhile.
  const removed = before.filter((reminder) => !after.some(({ id }) => id === reminder.id));
  if (removed.length > 0) {
    await db
      .deleteFrom('todo_reminders')
      .where(
        'id',
        'in',
        removed.map(({ id }) => id),
      )
      .execute();
  }
  for (const reminder of after) {
    // What the user left alone isn't written, so a change or deletion by a colleague in the
    // meantime stands.
    if (before.some((shown) => isSameContent(shown, reminder))) continue;
    const values = { remind_at: reminder.remind_at, is_all_day: toDbBool(reminder.is_all_day), updated_at: now };
    // Being in `before` doesn't prove that the row still exists: a colleague may have deleted it.
    // So the database decides between update and insert.
    const stored = await db.selectFrom('todo_reminders').select('id').where('id', '=', reminder.id).executeTakeFirst();
    if (stored) await db.updateTable('todo_reminders').set(values).where('id', '=', reminder.id).execute();
    else {
      await db
        .insertInto('todo_reminders')
        .values({ ...values, id: reminder.id, todo_id: taskId, created_at: now } as StoredRow<'todo_reminders'>)
        .execute();
    }
  }
};

/** Adds or edits a task together with its reminders, in one transaction. */
export const submitTask = (db: Db, { values, isCompleted, reminders, ...task }: Options): Promise<{ taskId: string }> =>
  db.transaction().execute(async (transaction) => {
    // One time for all rows, so that `created_at`, `updated_at` and `completed_at` of a new task
    // are equal.
    const now = new Date().toISOString();
    const taskId = task.taskId ?? createId();
    if (task.taskId === undefined) {
      await transaction
        .insertInto('todos')
        .values({
          ...values,
          id: taskId,
          organization_id: task.organizationId,
          created_by_organization_member_id: task.createdByMemberId,
          order_key: await firstOrderKey(transaction, task.organizationId),
          completed_at: isCompleted ? now : null,
          created_at: now,
          updated_at: now,
        } as StoredRow<'todos'>)
        .execute();
    } else {
      // Needed even if the completion doesn't change: it throws for a task that is gone, where an
      // update would just match no rows.
      const completedAt = await readCompletion(transaction, taskId);
      // Spreading false adds nothing, and a completion that is already as wanted gives an empty
      // object, so `changes` may be empty.
      const changes = { ...values, ...(isCompleted !== undefined && completionChange(completedAt, isCompleted, now)) };
      // Without this check, an edit of the reminders alone would give the task a new `updated_at`.
      if (Object.keys(changes).length > 0) {
        await transaction
          .updateTable('todos')
          .set({ ...changes, updated_at: now })
          .where('id', '=', taskId)
          .execute();
      }
    }
    if (reminders) await saveReminders(transaction, taskId, reminders, now);
    return { taskId };
  });
