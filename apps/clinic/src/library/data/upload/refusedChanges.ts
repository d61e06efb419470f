import type { CommonPowerSyncDatabase } from '@powersync/common';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { RefusedChange, UploadTransaction } from '@quorvelane/domain/upload';
import type { Kysely } from 'kysely';

/** Keeps the refused changes with what they said, so that the user can enter them again. */
export const keepRefusedChanges = (
  database: CommonPowerSyncDatabase,
  { changes }: UploadTransaction,
  refused: readonly RefusedChange[],
) =>
  database.writeTransaction(async (tx) => {
    const now = new Date().toISOString();
    for (const { client_change_id, table_name, row_id, code, message } of refused) {
      const id = `${client_change_id}`;
      const change = changes.find((candidate) => candidate.client_change_id === client_change_id);
      // The answer may come twice, when the device ended before the queue was cleared.
      await tx.execute('DELETE FROM refused_changes WHERE id = ?', [id]);
      await tx.execute(
        `INSERT INTO refused_changes (id, client_change_id, table_name, row_id, operation, value, code, message, refused_at)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
        [
          id,
          client_change_id,
          table_name,
          row_id,
          change?.operation ?? null,
          change?.value ? JSON.stringify(change.value) : null,
          code,
          message,
          now,
        ],
      );
    }
  });

/** The refusals that the user has not yet put away, the latest first. */
export const createBuildRefusedChangesQuery = () => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('refused_changes')
    .select(['id', 'message', 'refused_at'])
    .where('seen_at', 'is', null)
    .orderBy('refused_at', 'desc')
    .orderBy('client_change_id');

/** Puts the shown refusals away; they stay on the device. */
export const saveRefusedChangesSeen = async (db: Kysely<ClinicDatabase>, ids: readonly string[]) => {
  await db
    .updateTable('refused_changes')
    .set({ seen_at: new Date().toISOString() })
    .where('id', 'in', [...ids])
    .execute();
};
