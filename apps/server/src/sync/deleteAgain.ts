import { randomUUID } from 'node:crypto';
import { isSyncedTableName, type TableName } from '@quorvelane/domain/tables';
import type { UploadChange } from '@quorvelane/domain/upload';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { perStore } from '../store/perStore.ts';
import { isConvertedAmount } from './otherCurrencyAmounts.ts';
import { applyTransaction } from './upload/applyTransaction.ts';
import { Refusal } from './upload/Refusal.ts';
import { uploadQueues } from './upload/uploadQueues.ts';
import { referencesTo } from './whenGone.ts';

/** A row that its user has deleted on a device, and the number of that change in the device's queue. */
export type SentDeletion = { table_name: string; row_id: string; client_change_id: number };

const nameOf = (table: string, id: string) => `${table}/${id}`;

/** Rows that devices have brought back: somebody had them after the copy, perhaps since a deletion was undone. */
export const returnedRowsOf = perStore(() => {
  const returned = new Set<string>();
  return {
    note: (table: string, id: string): void => void returned.add(nameOf(table, id)),
    has: (table: string, id: string): boolean => returned.has(nameOf(table, id)),
  };
});

const newestOperationOf = perStore(({ sqlite }) =>
  sqlite
    .prepare<[string, string], number | null>(
      'select max(id) from sync_operations where table_name = ? and row_id = ? and is_living = 1',
    )
    .pluck(),
);

/**
 * Takes deletions from the device that made them, after the server lost them when its database was restored from a
 * backup. `saves`: what was deleted together, which is deleted whole or not at all. It is checked like any deletion of
 * that user. What anybody has changed or brought back since the copy stays, and so does what it belongs to; `gap` is the
 * last operation of the copy.
 *
 * Returns the indexes of those that were refused. The device sends them again: by then, what refers to them may be gone.
 */
export const deleteAgain = (
  services: Services,
  userId: string,
  { clientDbId, gap, saves }: { clientDbId: string; gap: number; saves: readonly (readonly SentDeletion[])[] },
): number[] => {
  const { store, rows } = services;
  const queue = uploadQueues(store)(userId, clientDbId);
  const newestOperation = newestOperationOf(store);
  const returned = returnedRowsOf(store);
  const batchId = randomUUID();

  /**
   * Whether the row, and all that would go with it, is as it was in the copy. The server itself converts amounts anew
   * at any time.
   */
  const isAsCopied = (table: TableName, row: AnyRow): boolean =>
    isConvertedAmount(rows, table, row) ||
    ((newestOperation.get(table, row.id) ?? Number.POSITIVE_INFINITY) <= gap &&
      !returned.has(table, row.id) &&
      referencesTo(table)
        .filter(({ fate }) => fate === 'remove')
        .every(({ table: other, column }) =>
          rows.find(other, { [column]: row.id }).every((child) => isAsCopied(other, child as AnyRow)),
        ));

  const take = (save: readonly SentDeletion[]) => {
    // A deletion that the copy has is over: if there is such a row all the same, somebody had added it again.
    const lost = save
      .map((one): UploadChange => ({ ...one, id: one.row_id, operation: 'delete' }))
      .filter((change) => !queue.has(change));
    const there = lost.flatMap((change) => {
      const table = change.table_name;
      const row = isSyncedTableName(table) && rows.read(table, change.id);
      return row ? [{ change, table, row: row as AnyRow }] : [];
    });
    if (there.every(({ table, row }) => isAsCopied(table, row))) {
      const changes = there.map(({ change }) => change);
      applyTransaction(services, userId, { id: null, changes }, { batchId });
    }
    for (const change of lost) queue.add(change);
  };

  return saves.flatMap((save, index) => {
    try {
      store.transaction(() => take(save));
      return [];
    } catch (error) {
      if (error instanceof Refusal) return [index];
      throw error;
    }
  });
};
