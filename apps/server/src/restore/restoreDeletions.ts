import { randomUUID } from 'node:crypto';
import { isSyncedTableName, type TableName } from '@quorvelane/domain/tables';
import { RefusalCode, type UploadChange } from '@quorvelane/domain/upload';
import { inSteps } from '../jobs/inSteps.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { isConvertedAmount } from '../sync/otherCurrencyAmounts.ts';
import { applyTransaction, findRefusal } from '../sync/upload/applyTransaction.ts';
import { inParts, MOST_AT_ONCE } from '../sync/upload/inParts.ts';
import { Refusal } from '../sync/upload/Refusal.ts';
import { uploadQueues } from '../sync/upload/uploadQueues.ts';
import { inShareOf, inTurnOf } from '../sync/upload.ts';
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

const changeOf = ({ sent_at: _, ...one }: SentDeletion): UploadChange => ({
  ...one,
  id: one.row_id,
  operation: 'delete',
});

/** The row that a device had deleted, if it is there again. */
const findRow = ({ rows }: Services, { table_name: table, row_id }: SentDeletion) => {
  const row = isSyncedTableName(table) && (rows.read(table, row_id) as AnyRow | undefined);
  return row ? { table: table as TableName, row } : undefined;
};

/**
 * Tells whether a row, and all that would go with it, is as it was when it was deleted. The server itself converts
 * amounts anew at any time.
 */
const makeComparison = ({ rows, store }: Services, gap: number) => {
  const newestOperation = newestOperationOf(store);
  const isAsDeleted = (table: TableName, row: AnyRow, deletedAt = ''): boolean =>
    isConvertedAmount(rows, table, row) ||
    ((changedAt(row) <= deletedAt || newestOperation(table, row.id) <= gap) &&
      referencesTo(table)
        .filter(({ fate }) => fate === 'remove')
        .every(({ table: other, column }) =>
          rows.find(other, { [column]: row.id }).every((child) => isAsDeleted(other, child as AnyRow, deletedAt)),
        ));
  return isAsDeleted;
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
  const { store } = services;
  const queue = uploadQueues(store)(userId, clientDbId);
  const isAsDeleted = makeComparison(services, gap);
  const deletedRows = deletedRowsOf(store);

  const take = (save: readonly SentDeletion[]) => {
    // A deletion that the copy has is over: if there is such a row all the same, somebody had added it again.
    const lost = save.filter((one) => !queue.has(changeOf(one)));
    const there = lost.flatMap((one) => {
      const found = findRow(services, one);
      if (!found) deletedRows.noteClaim(one.table_name, one.row_id, userId, one.sent_at ?? '');
      return found ? [{ ...found, one }] : [];
    });
    if (there.every(({ table, row, one }) => isAsDeleted(table, row, one.sent_at))) {
      const changes = there.map(({ one }) => changeOf(one));
      applyTransaction(services, userId, { id: null, changes }, { batchId, isRepeated: true });
      // Then, not now: somebody may have added it again since.
      for (const { table, row, one } of there) deletedRows.note(table, row.id, one.sent_at ?? '');
    }
    for (const one of lost) queue.add(changeOf(one));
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

/**
 * Takes back a save that is too large to be taken in at once, as `uploadInSteps` took it: in parts, all of which are
 * looked at before the first is deleted. Returns whether it was refused.
 */
const restoreLargeSave = async (
  services: Services,
  userId: string,
  { clientDbId, gap, batchId }: Omit<LostDeletions, 'saves'>,
  save: readonly SentDeletion[],
  signal: AbortSignal,
): Promise<boolean> => {
  const { store } = services;
  const queue = uploadQueues(store)(userId, clientDbId);
  const deletedRows = deletedRowsOf(store);
  const inSmallSteps = <T>(items: Iterable<T>, handle: (item: T) => void) =>
    inSteps(store, signal, items, handle, (step) => inTurnOf(userId, step));

  // What isn't there holds nothing else up, whatever it belonged to.
  const there = new Map<UploadChange, SentDeletion>();
  await inSmallSteps(save, (one) => {
    const change = changeOf(one);
    if (queue.has(change)) return;
    if (findRow(services, one)) return void there.set(change, one);
    deletedRows.noteClaim(one.table_name, one.row_id, userId, one.sent_at ?? '');
    queue.add(change);
  });

  const changes = [...there.keys()];
  const { parts, tooLarge } = (await inParts({ id: null, changes }, signal)) ?? { parts: [changes] };
  if (tooLarge) return true;
  const isAsDeleted = makeComparison(services, gap);
  let isWhole = true;
  let isRefused = false;
  await inSmallSteps(parts, (part) => {
    isWhole &&= part.every((change) => {
      const one = there.get(change) as SentDeletion;
      const found = findRow(services, one);
      return !found || isAsDeleted(found.table, found.row, one.sent_at);
    });
    isRefused ||= findRefusal(services, userId, { id: null, changes: part }) !== undefined;
  });
  if (isRefused) return true;
  if (!isWhole) {
    await inSmallSteps(changes, queue.add);
    return false;
  }
  await inSmallSteps(parts, (part) => {
    const saves = [part.flatMap((change) => there.get(change) ?? [])];
    if (restoreDeletions(services, userId, { clientDbId, gap, saves, batchId }).length > 0) isRefused = true;
  });
  return isRefused;
};

/** Deletes what only a colleague's deletions have made free, as a treatment whose payment somebody else had deleted. */
const repeatDeletions = async (services: Services, askerId: string, signal: AbortSignal): Promise<void> => {
  let hasFreed: boolean;
  do {
    hasFreed = false;
    for (const { user_id, client_db_id, gap, save } of waitingDeletionsOf(services.store).each()) {
      const repeat = () => restoreDeletions(services, user_id, { clientDbId: client_db_id, gap, saves: [save] });
      if ((await inShareOf(askerId, repeat)).length === 0) hasFreed = true;
      signal.throwIfAborted();
    }
  } while (hasFreed);
};

/** `restoreDeletions` for all that a device sends, while others are served. */
export const restoreDeletionsInSteps = async (
  services: Services,
  userId: string,
  { saves, ...lost }: LostDeletions,
  signal: AbortSignal,
): Promise<number[]> => {
  const batchId = randomUUID();
  const refused: number[] = [];
  for (const [index, save] of saves.entries()) {
    const isRefused =
      save.length > MOST_AT_ONCE
        ? await restoreLargeSave(services, userId, { ...lost, batchId }, save, signal)
        : await inShareOf(
            userId,
            () => restoreDeletions(services, userId, { ...lost, saves: [save], batchId }).length > 0,
          );
    if (isRefused) refused.push(index);
    signal.throwIfAborted();
  }
  await repeatDeletions(services, userId, signal);
  return refused;
};
