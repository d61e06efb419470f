import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** The caller must make sure that the item has no transactions: the server refuses to delete it then. */
export const deleteLabWorkItem = (db: Kysely<ClinicDatabase>, labWorkItemId: string): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    await transaction
      .deleteFrom('lab_work_item_other_currency_amounts')
      .where('lab_work_item_id', '=', labWorkItemId)
      .execute();
    await transaction.deleteFrom('lab_work_items').where('id', '=', labWorkItemId).execute();
  });
