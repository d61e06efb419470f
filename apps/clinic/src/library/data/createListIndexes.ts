import type { CommonPowerSyncDatabase } from '@powersync/common';
import { LIST_INDEXES, PLACE_VIEWS } from '@quorvelane/domain/listIndexes';
import { describe, type TableName } from '@quorvelane/domain/tables';

/** A column, written exactly as in the engine's views: otherwise SQLite wouldn't use the index. */
const storedColumn = (table: TableName, column: string) => {
  const description = describe(table).columns[column];
  const type = description?.kind === 'real' ? 'REAL' : 'TEXT';
  return description && `CAST(json_extract(data, '$.${column}') as ${type})`;
};

/** A column, or an expression of columns. In expressions, SQLite gives a view's columns an explicit collation. */
const storedValue = (table: TableName, value: string) =>
  storedColumn(table, value) ??
  value.replace(/\w+/g, (word) => {
    const column = storedColumn(table, word);
    return column ? `${column} COLLATE BINARY` : word;
  });

export const createListIndexes = async (powersync: CommonPowerSyncDatabase) => {
  // Nearly every start finds all indexes. Trying to create each would take the write lock a dozen times.
  const stored = await powersync.getAll<{ name: string }>(
    "SELECT name FROM sqlite_master WHERE type IN ('index', 'view')",
  );
  const names = new Set(stored.map(({ name }) => name));
  for (const { name, table, columns } of LIST_INDEXES) {
    if (names.has(name)) continue;
    const values = columns.map((column) => storedValue(table, column));
    await powersync.execute(`CREATE INDEX IF NOT EXISTS ${name} ON ps_data__${table}(${values.join(', ')})`);
  }
  for (const { name, table, columns } of PLACE_VIEWS) {
    if (names.has(name)) continue;
    const values = columns.map((column) => `${storedValue(table, column)} AS ${column}`);
    await powersync.execute(
      `CREATE VIEW IF NOT EXISTS ${name} AS SELECT rowid AS place, ${values.join(', ')} FROM ps_data__${table}`,
    );
  }
};
