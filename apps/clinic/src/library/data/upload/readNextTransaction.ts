import type { CommonPowerSyncDatabase, CrudEntry } from '@powersync/common';

const ENTRIES_AT_ONCE = 1000;

export type QueuedEntry = Pick<CrudEntry, 'clientId' | 'op' | 'table' | 'id' | 'opData' | 'previousValues'>;

export type QueuedEntries = {
  transactionId: number | null;
  entries: QueuedEntry[];
  /** Takes them out of the queue. */
  complete: () => Promise<void>;
};

const entryOf = ({ id: clientId, data }: { id: number; data: string }): QueuedEntry => {
  const { op, type: table, id, data: opData, old: previousValues } = JSON.parse(data);
  return { clientId, op, table, id, opData, previousValues };
};

/**
 * The first transaction that waits to be sent. The engine's own reader hands over all of it in one go: after an import
 * of thousands of patients the screen would stand still.
 */
export const readNextTransaction = async (database: CommonPowerSyncDatabase): Promise<QueuedEntries | null> => {
  const first = await database.getOptional<{ id: number; tx_id: number | null }>(
    'SELECT id, tx_id FROM ps_crud ORDER BY id LIMIT 1',
  );
  if (!first) return null;
  const following = await database.getOptional<{ id: number }>(
    'SELECT id FROM ps_crud WHERE id > ? AND tx_id IS NOT ? ORDER BY id LIMIT 1',
    [first.id, first.tx_id],
  );
  const entries: QueuedEntry[] = [];
  for (let after = first.id - 1, isWhole = false; !isWhole; ) {
    const part = await database.getAll<{ id: number; data: string }>(
      'SELECT id, data FROM ps_crud WHERE id > ? AND id < ? ORDER BY id LIMIT ?',
      [after, following?.id ?? Number.MAX_SAFE_INTEGER, ENTRIES_AT_ONCE],
    );
    for (const row of part) entries.push(entryOf(row));
    after = part.at(-1)?.id ?? after;
    isWhole = part.length < ENTRIES_AT_ONCE;
  }
  return {
    transactionId: first.tx_id,
    entries,
    complete: async () => {
      const last = entries.at(-1)?.clientId;
      // The engine completes only what it has read itself: the last change is enough for that.
      await database.execute('DELETE FROM ps_crud WHERE id < ?', [last]);
      const rest = await database.getNextCrudTransaction();
      // Another tab, or a connection before this one, may have been quicker: what comes next was not sent yet.
      if (rest?.crud.at(-1)?.clientId === last) await rest?.complete();
    },
  };
};
