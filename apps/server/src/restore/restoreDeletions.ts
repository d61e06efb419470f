import { randomUUID } from 'node:crypto';
import { isSyncedTableName, type TableName } from '@quorvelane/domain/tables';
import { RefusalCode, type UploadChange } from '@quorvelane/domain/upload';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { isConvertedAmount } from '../sync/otherCurrencyAmounts.ts';
import { applyTransaction } from '../sync/upload/applyTransaction.ts';
import { Refusal } from '../sync/upload/Refusal.ts';
import { uploadQueues } from '../sync/upload/uploadQueues.ts';
import { referencesTo } from '../sync/whenGone.ts';
import { changedAt, deletedRowsOf } from './deletedRows.ts';
import { newestOperationOf } from './newestOperationOf.ts';
import { type SentDeletion, waitingDeletionsOf } from './waitingDeletions.ts';

type LostDeletions = {
  clientDbId: string;
  gap: number;
  saves: readonly (readonly SentDeletion[])[];
  /** Changes with the same id are one entry in the clinic's history. */
  batchId?: string;
};

/**
 * Takes deletions from the device that made them, after the server lost them when its database was restored from a
 * backup. `saves`: what was deleted together, which is deleted whole or not at all. It is checked like any deletion of
 * that user. What anybody has changed since the deletion stays, and so does what it belongs to; `gap` is the last
 * operation of the copy. What isn't there may still be returned by a device that missed the deletion, and is then deleted
 * by `restoreRows`.
 *
 * Returns the indexes of those that were refused. The device sends them again: by then, what refers to them may be gone.
 * If that is for a colleague's device to delete, which may come later, they wait here for `repeatDeletions`.
 */
export const restoreDeletions = (
  services: Services,
  userId: string,
  { clientDbId, gap, saves, batchId = randomUUID() }: LostDeletions,
): number[] => {
  const { store, rows } = services;
  const queue = uploadQueues(store)(userId, clientDbId);
  const newestOperation = newestOperationOf(store);
  const deletedRows = deletedRowsOf(store);

  /**
   * Whether the row, and all that would go with it, is as it was when it was deleted. The server itself converts amounts
   * anew at any time.
   */
  const isAsDeleted = (table: TableName, row: AnyRow, deletedAt: string): boolean =>
    isConvertedAmount(rows, table, row) ||
    ((changedAt(row) <= deletedAt || newestOperation(table, row.id) <= gap) &&
      referencesTo(table)
        .filter(({ fate }) => fate === 'remove')
        .every(({ table: other, column }) =>
          rows.find(other, { [column]: row.id }).every((child) => isAsDeleted(other, child as AnyRow, deletedAt)),
        ));

  const take = (save: readonly SentDeletion[]) => {
    // A deletion that the copy has is over: if there is such a row all the same, somebody had added it again.
    const lost = save
      .map(({ sent_at = '', ...one }) => ({
        change: { ...one, id: one.row_id, operation: 'delete' } satisfies UploadChange,
        deletedAt: sent_at,
      }))
      .filter(({ change }) => !queue.has(change));
    const there = lost.flatMap(({ change, deletedAt }) => {
      const table = change.table_name;
      const row = isSyncedTableName(table) && rows.read(table, change.id);
      if (!row) deletedRows.noteClaim(table, change.id, userId, deletedAt);
      return row ? [{ change, table, row: row as AnyRow, deletedAt }] : [];
    });
    if (there.every(({ table, row, deletedAt }) => isAsDeleted(table, row, deletedAt))) {
      const changes = there.map(({ change }) => change);
      applyTransaction(services, userId, { id: null, changes }, { batchId, isRepeated: true });
      // Then, not now: somebody may have added it again since.
      for (const { table, row, deletedAt } of there) deletedRows.note(table, row.id, deletedAt);
    }
    for (const { change } of lost) queue.add(change);
  };

  const waiting = waitingDeletionsOf(store);
  return saves.flatMap((save, index) => {
    const own = { user_id: userId, client_db_id: clientDbId, gap, save };
    try {
      store.transaction(() => {
        take(save);
        waiting.remove(own);
      });
      return [];
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      if (error.code === RefusalCode.DoesNotFit) waiting.add(own);
      return [index];
    }
  });
};

/** Deletes what only a colleague's deletions have made free, as a treatment whose payment somebody else had deleted. */
export const repeatDeletions = (services: Services): void => {
  const waiting = waitingDeletionsOf(services.store);
  let before: number;
  let left = waiting.list();
  do {
    before = left.length;
    for (const { user_id, client_db_id, gap, save } of left)
      restoreDeletions(services, user_id, { clientDbId: client_db_id, gap, saves: [save] });
    left = waiting.list();
  } while (left.length > 0 && left.length < before);
};
