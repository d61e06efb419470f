import type { CommonPowerSyncDatabase, CrudEntry } from '@powersync/common';

const ENTRIES_AT_ONCE = 1000;

export type QueuedEntry = Pick<CrudEntry, 'clientId' | 'op' | 'table' | 'id' | 'opData' | 'previousValues'>;

export type QueuedEntries = {
  transactionId: number | null;
  entries: QueuedEntry[];
  /** Takes them out of the queue. */
  complete: () => Promise<void>;
};

type Row = { id: number; data: string };

const entryOf = ({ id: clientId, data }: Row): QueuedEntry => {
  const { op, type: table, id, data: opData, old: previousValues } = JSON.parse(data);
  return { clientId, op, table, id, opData, previousValues };
};

/**
 * The first transaction that waits to be sent. The engine's own reader hands over all of it in one go: after an import
 * of thousands of patients the screen would stand still.
 */
export const readNextTransaction = async (database: CommonPowerSyncDatabase): Promise<QueuedEntries | null> => {
  const first = await database.getOptional<Row & { tx_id: number | null }>(
    'SELECT id, tx_id, data FROM ps_crud ORDER BY id LIMIT 1',
  );
  if (!first) return null;
  const entries = [entryOf(first)];
  for (let isWhole = first.tx_id === null; !isWhole; ) {
    const part = await database.getAll<Row>(
      'SELECT id, data FROM ps_crud WHERE id > ? AND tx_id = ? ORDER BY id LIMIT ?',
      [entries.at(-1)?.clientId, first.tx_id, ENTRIES_AT_ONCE],
    );
    for (const row of part) entries.push(entryOf(row));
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
