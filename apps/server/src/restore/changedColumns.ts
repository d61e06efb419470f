import { DAY_MS } from '@quorvelane/domain/durations';
import { describe, type TableName } from '@quorvelane/domain/tables';
import type { AnyRow } from '../store/anyRow.ts';
import { perStore } from '../store/perStore.ts';
import { changedAt } from './deletedRows.ts';
import { newestOperationOf } from './newestOperationOf.ts';

/** Whoever comes back later is judged by whole rows. */
const KEPT_DAYS = 90;

/** How a column got its value. */
type ColumnChange = {
  /** The sync's operation that told of it. */
  operation: number;
  /** When that was, as the row said. */
  changedAt: string;
  /** For what a device restored: the former server's operation that had told that device; 0 if it doesn't say. */
  lostOperation?: number;
};

/** Stands for all columns that are not named. */
const OTHERS = '';
type RowChanges = { [OTHERS]: ColumnChange; [column: string]: ColumnChange };

const restorable = (table: TableName) =>
  Object.entries(describe(table).columns).flatMap(([name, { withheld, guard }]) =>
    withheld || guard === 'server' ? [] : name,
  );

/**
 * Remembers when each column of a row was changed. Once the server was restored from a copy, a device may return a
 * corrected amount after a colleague, who had missed that, wrote a note on the same payment: both hold.
 */
export const changedColumnsOf = perStore((store) => {
  const { sqlite } = store;
  sqlite
    .prepare('delete from changed_columns where noted_at < ?')
    .run(new Date(Date.now() - KEPT_DAYS * DAY_MS).toISOString());
  const find = sqlite
    .prepare<[string, string], string>('select changes from changed_columns where table_name = ? and row_id = ?')
    .pluck();
  const replace = sqlite.prepare<[string, string, string, string]>(
    'insert or replace into changed_columns (table_name, row_id, changes, noted_at) values (?, ?, ?, ?)',
  );
  const remove = sqlite.prepare<[string, string]>('delete from changed_columns where table_name = ? and row_id = ?');
  const selectLast = sqlite
    .prepare<[], number>("select seq from sqlite_sequence where name = 'sync_operations'")
    .pluck();
  const nextOperation = () => (selectLast.get() ?? 0) + 1;
  const newestOperation = newestOperationOf(store);

  const read = (table: TableName, row: AnyRow): RowChanges => {
    const known = find.get(table, row.id);
    if (known) return JSON.parse(known);
    // What is written in this moment may not have its operation yet.
    const operation = Math.min(newestOperation(table, row.id), nextOperation());
    return { [OTHERS]: { operation, changedAt: changedAt(row) } };
  };
  const keep = (table: TableName, id: string, changes: RowChanges) =>
    void replace.run(table, id, JSON.stringify(changes), new Date().toISOString());

  return {
    /** How the columns of a stored row got their values. */
    of: (table: TableName, row: AnyRow): ((column: string) => ColumnChange) => {
      const changes = read(table, row);
      return (column) => changes[column] ?? changes[OTHERS];
    },
    /** To be called just before the change is written. */
    note: (table: TableName, before: AnyRow, after: AnyRow): void => {
      const change = { operation: nextOperation(), changedAt: changedAt(after) };
      const changed = restorable(table).filter((name) => (before[name] ?? null) !== (after[name] ?? null));
      if (changed.length === 0) return;
      keep(table, before.id, { ...read(table, before), ...Object.fromEntries(changed.map((name) => [name, change])) });
    },
    /** The same for columns that a device restores; `before` is absent if the whole row was gone. */
    noteRestored: (
      table: TableName,
      { id, before, columns }: { id: string; before?: AnyRow; columns: readonly string[] },
      change: Omit<ColumnChange, 'operation'>,
    ): void => {
      const known: RowChanges = before ? read(table, before) : { [OTHERS]: { operation: 0, changedAt: '' } };
      const left = restorable(table).filter((name) => !columns.includes(name));
      keep(table, id, {
        ...Object.fromEntries(left.map((name) => [name, known[name] ?? known[OTHERS]])),
        [OTHERS]: { ...change, operation: nextOperation() },
      });
    },
    forget: (table: TableName, id: string): void => void remove.run(table, id),
  };
});
