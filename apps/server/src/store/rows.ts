import type { ReadRow } from '@quorvelane/domain/clinicOf';
import { describe, type StoredRow, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import type { Statement } from 'better-sqlite3';
import type { AnyRow } from './anyRow.ts';
import { createClinicTables, followersOf, quote } from './clinicTables.ts';
import { type People, placesOf } from './placesOf.ts';
import type { Store } from './store.ts';
import { syncLogOf } from './syncLog.ts';

/** The one way to read and write a clinic's rows: whatever is written here reaches the devices. */
export type Rows = {
  read<T extends TableName>(table: T, id: string): StoredRow<T> | undefined;
  /** The rows with exactly these values; null finds null. */
  find<T extends TableName>(table: T, where: Partial<StoredRow<T>>): StoredRow<T>[];
  /** Adds or replaces a whole row: a column that is left out becomes null. Only inside a transaction. */
  write<T extends TableName>(table: T, row: Partial<StoredRow<T>> & { id: string }): void;
  remove(table: TableName, id: string): void;
};

/** Tables whose rows lie with their user in each of the user's clinics. */
const personalTables = syncedTableNames.filter((table) => ['colleagues', 'files'].includes(describe(table).read));

const columnNames = new Map(
  syncedTableNames.map((table) => [table, ['id', ...Object.keys(describe(table).columns)] as const]),
);

/** What devices store of a row. Empty columns are half of it, and read as null there all the same. */
const dataOf = ({ id: _, ...columns }: AnyRow) => JSON.stringify(columns, (_name, value) => value ?? undefined);

export const makeRows = (store: Store): Rows => {
  const { sqlite } = store;
  createClinicTables(store);
  const log = syncLogOf(store);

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
    // "is ?" would do for both, but finds no index that leaves out the empty values.
    const condition = given.map(([column, value]) => `${quote(column)} ${value === null ? 'is' : '='} ?`).join(' and ');
    return prepare(`select * from ${quote(table)} where ${condition || 'true'}`).all(
      ...given.map(([, value]) => value),
    ) as StoredRow<typeof table>[];
  };

  const people: People = {
    clinicsOf: (userId) =>
      find('user_organization_associations', { user_id: userId, disabled_at: null }).flatMap(
        (membership) => membership.organization_id ?? [],
      ),
    usersOf: (organizationId) =>
      find('user_organization_associations', { organization_id: organizationId, disabled_at: null }).flatMap(
        (membership) => membership.user_id ?? [],
      ),
  };

  const place = (table: TableName, row: AnyRow) => {
    const places = placesOf(table, row, read as ReadRow, people);
    // What it belonged to is gone: it stays where it was, as the history of a deleted appointment does.
    if (places.length === 0 && log.isPlaced(table, row.id)) return;
    const { id } = row;
    const hasMoved = log.put(table, id, dataOf(row), places);
    // A calendar always lies with its owner, but whether it is shared decides where its events lie.
    if (!hasMoved && table !== 'user_external_calendars') return;
    for (const follower of followersOf(table)) placeAll(follower.table, { [follower.column]: id });
  };
  const placeAll = (table: TableName, where: Record<string, string | null>) => {
    for (const row of find(table, where as never)) place(table, row as unknown as AnyRow);
  };

  /** A member came, went or was disabled: the clinic and the colleagues' rows go with them. */
  const placePeople = (membership: AnyRow | undefined) => {
    if (!membership) return;
    const organization = read('organizations', String(membership.organization_id));
    if (organization) place('organizations', organization as unknown as AnyRow);
    for (const table of personalTables) {
      const column = 'user_id' in describe(table).columns ? 'user_id' : 'owner_user_id';
      if (typeof membership.user_id === 'string') placeAll(table, { [column]: membership.user_id });
    }
  };
  const isSameMember = (a: AnyRow | undefined, b: AnyRow | undefined) =>
    ['user_id', 'organization_id', 'disabled_at'].every((column) => (a?.[column] ?? null) === (b?.[column] ?? null));

  return {
    read,
    find,
    write: (table, row) => {
      const columns = columnNames.get(table) ?? [];
      const complete = Object.fromEntries(
        columns.map((column) => [column, (row as unknown as AnyRow)[column] ?? null]),
      ) as AnyRow;
      const before =
        table === 'user_organization_associations' ? (read(table, row.id) as unknown as AnyRow | undefined) : undefined;
      prepare(
        `insert or replace into ${quote(table)} (${columns.map(quote).join(', ')}) values (${columns.map(() => '?').join(', ')})`,
      ).run(...Object.values(complete));
      place(table, complete);
      if (table === 'user_organization_associations' && !isSameMember(before, complete)) {
        placePeople(before);
        placePeople(complete);
      }
    },
    remove: (table, id) => {
      const before = read(table, id) as unknown as AnyRow | undefined;
      prepare(`delete from ${quote(table)} where id = ?`).run(id);
      log.remove(table, id);
      if (table === 'user_organization_associations') placePeople(before);
    },
  };
};
