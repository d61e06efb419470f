import { type ColumnKind, describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import type { Database } from 'better-sqlite3';

const sqlTypes: Record<ColumnKind, 'TEXT' | 'INTEGER' | 'REAL'> = {
  text: 'TEXT',
  integer: 'INTEGER',
  real: 'REAL',
  boolean: 'INTEGER',
  list: 'TEXT',
  record: 'TEXT',
  document: 'TEXT',
  instant: 'TEXT',
  date: 'TEXT',
  time: 'TEXT',
};

/** Names come from the table description alone; some of them, such as "on", are words of SQL. */
export const quote = (name: string) => `"${name}"`;

/**
 * Columns that get an index: references to other rows, and the first one of each declared index if that is text. The
 * rest of the declared indexes serves the screens on the devices and would only slow every write here.
 */
const indexedColumns = (table: TableName) => {
  const { columns, indexes = {} } = describe(table);
  const leading = Object.values(indexes).map(([first]) => first);
  return Object.entries(columns).flatMap(([column, { kind, to }]) =>
    to || column.endsWith('user_id') || (kind === 'text' && leading.includes(column)) ? [column] : [],
  );
};

/**
 * Makes the clinics' tables as they are described, and adds the columns that a newer description brings. They need no
 * numbered steps, as the server's own tables do: columns are only ever added, empty, and never removed, since a device
 * may send one for years after it was last used.
 */
export const createClinicTables = (sqlite: Database) => {
  for (const table of syncedTableNames) {
    const { columns, oneFor } = describe(table);
    const definitions = Object.entries(columns).map(([column, { kind }]) => `${quote(column)} ${sqlTypes[kind]}`);
    sqlite.exec(
      `create table if not exists ${quote(table)} (${['id text primary key', ...definitions].join(', ')}) without rowid`,
    );
    const known = new Set((sqlite.pragma(`table_info(${quote(table)})`) as { name: string }[]).map(({ name }) => name));
    for (const [index, column] of Object.keys(columns).entries()) {
      if (!known.has(column)) sqlite.exec(`alter table ${quote(table)} add column ${definitions[index]}`);
    }
    for (const column of indexedColumns(table)) {
      // `oneFor`: each new row looks for an earlier one with the same values in these columns.
      const indexed = oneFor?.[0] === column ? oneFor : [column];
      sqlite.exec(
        `create index if not exists ${quote(`${table}_by_${indexed.join('_and_')}`)} on ${quote(table)} (${indexed.map(quote).join(', ')}) where ${quote(column)} is not null`,
      );
    }
  }
};

type Follower = { table: TableName; column: string };

/** By the right to read a table: other tables whose rows decide who may read the rows that refer to them. */
const leadsToAudience: Record<string, readonly string[]> = {
  treatments: ['treatments', 'lab_work_items'],
  prices: ['treatments'],
  appointments: ['patient_appointments'],
  transactions: ['transactions', 'treatments', 'lab_work_items'],
  tasks: ['todos'],
  colleagues: ['user_external_calendars'],
};

/** The columns by which other rows follow a table's rows: they lie in the same buckets, and move with them. */
export const followersOf = (() => {
  const followers = new Map<TableName, Follower[]>();
  for (const table of syncedTableNames) {
    const { columns, clinicBy = [], datedBy, read } = describe(table);
    for (const [column, { to }] of Object.entries(columns)) {
      if (!to || column === 'organization_id') continue;
      if (!clinicBy.includes(column) && datedBy !== column && !leadsToAudience[read]?.includes(to)) continue;
      const list = followers.get(to as TableName) ?? [];
      followers.set(to as TableName, [...list, { table, column }]);
    }
  }
  return (table: TableName) => followers.get(table) ?? [];
})();
