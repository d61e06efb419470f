import type { CommonPowerSyncDatabase } from '@powersync/common';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { UploadChange } from '@quorvelane/domain/upload';
import type { ApiClient } from '../upload/createApiClient';

/** Nobody goes back to an older copy of the server. */
const KEPT_DAYS = 90;
/** Deletions; only what was deleted together is sent together, however much it is. */
const SENT_AT_ONCE = 500;

/**
 * Notes what the server has deleted for this device. Of a deleted row nothing is left here, so a server that was
 * restored from an older copy would else have it again. To be called while the changes are still in the queue.
 */
export const keepSentDeletions = async (database: CommonPowerSyncDatabase, changes: readonly UploadChange[]) => {
  const deleted = changes.filter(({ operation }) => operation === 'delete').map((change) => change.client_change_id);
  if (deleted.length === 0) return;
  const now = Date.now();
  await database.writeTransaction(async (tx) => {
    const ids = JSON.stringify(deleted);
    // The changes come again if the device was closed before the queue was cleared.
    await tx.execute(
      'DELETE FROM sent_deletions WHERE sent_at < ? OR client_change_id IN (SELECT value FROM json_each(?))',
      [new Date(now - KEPT_DAYS * DAY_MS).toISOString(), ids],
    );
    await tx.execute(
      `INSERT INTO sent_deletions (id, client_change_id, table_name, row_id, save, sent_at)
       SELECT CAST(id AS TEXT), id, data ->> 'type', data ->> 'id', coalesce(tx_id, id), ? FROM ps_crud
       WHERE id IN (SELECT value FROM json_each(?))`,
      [new Date(now).toISOString(), ids],
    );
  });
};

type SentDeletion = { table_name: string; row_id: string; client_change_id: number; sent_at: string };

const inBatches = (saves: SentDeletion[][]): SentDeletion[][][] => {
  const batches: SentDeletion[][][] = [];
  let room = 0;
  for (const save of saves) {
    if (room < save.length) {
      batches.push([]);
      room = SENT_AT_ONCE;
    }
    batches.at(-1)?.push(save);
    room -= save.length;
  }
  return batches;
};

/**
 * Sends the deletions of this device again, to a server that was restored from an older copy. It knows which of them
 * the copy has, and deletes also what other devices return that were off then. Rows that are here again were restored by
 * somebody.
 */
export const deleteLostRowsAgain = async (database: CommonPowerSyncDatabase, { sync }: ApiClient): Promise<void> => {
  const sent = await database.getAll<SentDeletion & { save: number }>(
    `SELECT table_name, row_id, client_change_id, save, sent_at FROM sent_deletions
     WHERE id NOT IN (SELECT id FROM refused_changes) AND (
         NOT EXISTS (
           SELECT 1 FROM ps_oplog AS known
           WHERE known.row_type = sent_deletions.table_name AND known.row_id = sent_deletions.row_id
         ) OR (table_name, row_id) IN (SELECT row_type, row_id FROM ps_updated_rows)
       )
     ORDER BY client_change_id`,
  );
  const saves = new Map<number, SentDeletion[]>();
  for (const { save, ...deletion } of sent) saves.set(save, [...(saves.get(save) ?? []), deletion]);
  const clientDbId = await database.getClientId();
  let waiting = [...saves.values()];
  // One is refused as long as something refers to its rows that a later one deletes.
  for (let before = Number.POSITIVE_INFINITY; waiting.length > 0 && waiting.length < before; ) {
    before = waiting.length;
    const refused: SentDeletion[][] = [];
    for (const part of inBatches(waiting)) {
      const indexes = await sync.deleteAgain.mutate({ clientDbId, saves: part });
      refused.push(...indexes.flatMap((index) => [part[index] ?? []]));
    }
    waiting = refused;
  }
};
