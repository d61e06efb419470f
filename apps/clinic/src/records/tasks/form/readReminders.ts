/*
 * Reads the reminders of one task, earliest first, as values for its form.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { fromDbBool } from '#/library/data/dbHelpers';
import type { TaskReminder } from './taskValues';

export const readReminders = async (db: Kysely<ClinicDatabase>, taskId: string): Promise<TaskReminder[]> => {
  // The id as second key gives reminders of the same time a fixed order.
  const rows = await db
    .selectFrom('todo_reminders')
    .select(['id', 'remind_at', 'is_all_day'])
    .where('todo_id', '=', taskId)
    .orderBy('remind_at')
    .orderBy('id')
    .execute();
  // A missing time becomes an empty text.
  return rows.map(({ id, remind_at, is_all_day }) => ({
    id,
    remind_at: remind_at ?? '',
    is_all_day: fromDbBool(is_all_day),
  }));
};
