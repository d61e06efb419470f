import type { CommonPowerSyncDatabase, CrudEntry } from '@powersync/common';

const ENTRIES_AT_ONCE = 1000;

export type QueuedEntry = Pick<CrudEntry, 'clientId' | 'op' | 'table' | 'id' | 'opData' | 'previousValues'>;

export type QueuedEntries = {
  transactionId: number | null;
  entries: QueuedEntry[];
  size: number;
  /** Removes the entries from the queue. */
  complete: () => Promise<void>;
};

type Row = { id: number; data: string };

const entryOf = ({ id: clientId, data }: Row): QueuedEntry => {
  const { op, type: table, id, data: opData, old: previousValues } = JSON.parse(data);
  return { clientId, op, table, id, opData, previousValues };
};

/** The names of its fields, and an id that is sent twice, take a third of a short change. */
const BESIDE_DATA = 100;

/** Of a request's text, which has at most three bytes for each. */
const sizeOf = ({ data }: Row) => BESIDE_DATA + data.length;

/**
 * The first transaction in the upload queue after a given change, read in chunks. The engine's own reader loads all of it
 * at once: after an import of thousands of patients the screen would freeze. Null also for one that is larger than `room`.
 */
export const readNextTransaction = async (
  database: CommonPowerSyncDatabase,
  after = 0,
  room = Number.POSITIVE_INFINITY,
): Promise<QueuedEntries | null> => {
  const first = await database.getOptional<Row & { tx_id: number | null }>(
    'SELECT id, tx_id, data FROM ps_crud WHERE id > ? ORDER BY id LIMIT 1',
    [after],
  );
  if (!first) return null;
  const entries = [entryOf(first)];
  let size = sizeOf(first);
  for (let isWhole = first.tx_id === null; !isWhole && size <= room; ) {
    const part = await database.getAll<Row>(
      'SELECT id, data FROM ps_crud WHERE id > ? AND tx_id = ? ORDER BY id LIMIT ?',
      [entries.at(-1)?.clientId, first.tx_id, ENTRIES_AT_ONCE],
    );
    for (const row of part) {
      entries.push(entryOf(row));
      size += sizeOf(row);
    }
    isWhole = part.length < ENTRIES_AT_ONCE;
  }
  if (size > room) return null;
  return {
    transactionId: first.tx_id,
    entries,
    size,
    complete: async () => {
      const last = entries.at(-1)?.clientId;
      // The engine can complete only transactions that it has read itself. So all changes but the last are deleted
      // here, and that one is completed by the engine.
      await database.execute('DELETE FROM ps_crud WHERE id < ?', [last]);
      const rest = await database.getNextCrudTransaction();
      // Another tab or an earlier connection may have completed it already: then the queue begins with something that
      // was not sent yet.
      if (rest?.crud.at(-1)?.clientId === last) await rest?.complete();
    },
  };
};
