import { describe, type StoredRow, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import type { Statement } from 'better-sqlite3';
import type { AnyRow } from './anyRow.ts';
import type { SyncBucket } from './bucketsOf.ts';
import { quote } from './clinicTables.ts';
import { makePlacer } from './makePlacer.ts';
import type { Store } from './store.ts';

/** The one way to read and write a clinic's rows: whatever is written here reaches the devices. */
export type Rows = {
  read<T extends TableName>(table: T, id: string): StoredRow<T> | undefined;
  /** The rows with exactly these values; null finds null. */
  find<T extends TableName>(table: T, where: Partial<StoredRow<T>>): StoredRow<T>[];
  /** Adds or replaces a whole row: a column that is left out becomes null. Only inside a transaction. */
  write<T extends TableName>(table: T, row: Partial<StoredRow<T>> & { id: string }): void;
  /**
   * `write` for a new row whose buckets are known, as those of a copy are. It saves most of the time of `write`, which
   * also finds the buckets of all rows that depend on this one.
   */
  writeInto<T extends TableName>(
    table: T,
    row: Partial<StoredRow<T>> & { id: string },
    buckets: readonly SyncBucket[],
  ): void;
  remove(table: TableName, id: string): void;
  /** Calls `listener` with each row that is written, in the transaction that writes it. A table has one listener. */
  whenWritten<T extends TableName>(table: T, listener: (row: StoredRow<T>) => void): void;
  /** Calls `listener` with each row that is removed, in the transaction that removes it. A table has one listener. */
  whenRemoved<T extends TableName>(table: T, listener: (row: StoredRow<T>) => void): void;
};

const columnsOf = new Map(syncedTableNames.map((table) => [table, ['id', ...Object.keys(describe(table).columns)]]));

/** The SQL of each table's insertion, made once: an import writes tens of thousands of rows. */
const insertions = new Map(
  [...columnsOf].map(([table, columns]) => [
    table,
    `insert or replace into ${quote(table)} (${columns.map(quote).join(', ')}) values (${columns.map(() => '?').join(', ')})`,
  ]),
);

export const makeRows = (store: Store): Rows => {
  const { sqlite } = store;
  const statements = new Map<string, Statement<unknown[], unknown>>();
  const prepare = (sql: string) => {
    let statement = statements.get(sql);
    if (!statement) {
      statement = sqlite.prepare<unknown[], unknown>(sql);
      statements.set(sql, statement);
    }
    return statement;
  };

  const read: Rows['read'] = (table, id) =>
    prepare(`select * from ${quote(table)} where id = ?`).get(id) as StoredRow<typeof table> | undefined;

  const find: Rows['find'] = (table, where) => {
    const given = Object.entries(where).filter(([, value]) => value !== undefined);
    // "is ?" would work for both, but SQLite does not use a partial index for it.
    const condition = given.map(([column, value]) => `${quote(column)} ${value === null ? 'is' : '='} ?`).join(' and ');
    return prepare(`select * from ${quote(table)} where ${condition || 'true'}`).all(
      ...given.map(([, value]) => value),
    ) as StoredRow<typeof table>[];
  };

  const writingListeners = new Map<TableName, (row: never) => void>();
  const removalListeners = new Map<TableName, (row: never) => void>();

  const placer = makePlacer(store, { read, find });

  const insert = (table: TableName, row: { id: string }): AnyRow => {
    const columns = columnsOf.get(table) ?? [];
    const complete = Object.fromEntries(columns.map((column) => [column, (row as AnyRow)[column] ?? null])) as AnyRow;
    prepare(insertions.get(table) as string).run(...Object.values(complete));
    return complete;
  };

  return {
    read,
    find,
    write: (table, row) => {
      const complete = insert(table, row);
      placer.put(table, complete);
      writingListeners.get(table)?.(complete as never);
    },
    writeInto: (table, row, buckets) => {
      const complete = insert(table, row);
      placer.putInto(table, complete, buckets);
      writingListeners.get(table)?.(complete as never);
    },
    remove: (table, id) => {
      const before = read(table, id) as unknown as AnyRow | undefined;
      if (!before) return;
      prepare(`delete from ${quote(table)} where id = ?`).run(id);
      placer.remove(table, before);
      removalListeners.get(table)?.(before as never);
    },
    whenWritten: (table, listener) => void writingListeners.set(table, listener),
    whenRemoved: (table, listener) => void removalListeners.set(table, listener),
  };
};
