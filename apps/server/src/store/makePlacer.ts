import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import type { FindRows } from '../rights/readRights.ts';
import type { AnyRow } from './anyRow.ts';
import { bucketsOf, type People, type SyncBucket } from './bucketsOf.ts';
import type { ReadRow } from './clinicOf.ts';
import { followersOf } from './clinicTables.ts';
import type { Rows } from './rows.ts';
import type { Store } from './store.ts';
import { syncLogOf } from './syncLog.ts';

type Where = Record<string, string | null>;

/** Tables whose rows lie in the buckets of all clinics of a user, and how that user's rows are found. */
const personalTables = syncedTableNames.flatMap((table): { table: TableName; ownedBy(userId: string): Where }[] => {
  const { read } = describe(table);
  if (read === 'files') return [{ table, ownedBy: (userId) => ({ owner_user_id: userId, organization_id: null }) }];
  const isPersonal = read === 'colleagues' || table === 'member_work_schedules';
  return isPersonal ? [{ table, ownedBy: (userId) => ({ user_id: userId }) }] : [];
});

const withheldColumns = new Map(
  syncedTableNames.map((table) => [
    table,
    Object.entries(describe(table).columns).flatMap(([column, { withheld }]) => (withheld ? [column] : [])),
  ]),
);

/**
 * The JSON that devices store of a row. Null columns are left out: they are half of it, and a missing one is read as
 * null.
 */
const dataOf = (table: TableName, { id: _, ...columns }: AnyRow, without: readonly string[] = []) =>
  JSON.stringify(columns, (name, value) =>
    value === null || without.includes(name) || withheldColumns.get(table)?.includes(name) ? undefined : value,
  );

/** Puts written rows into the buckets of those who may read them, and moves other rows whose bucket depends on them. */
export const makePlacer = (store: Store, { read, find }: Pick<Rows, 'read' | 'find'>) => {
  const log = syncLogOf(store);

  const lookup = { read: read as ReadRow, find: find as FindRows };

  const clinicsBy = (membership: Where) =>
    find('user_organization_associations', membership).flatMap(({ organization_id: id }) => id ?? []);
  const people: People = {
    clinicsOf: (userId) => clinicsBy({ user_id: userId, disabled_at: null }),
    allClinicsOf: (userId) => clinicsBy({ user_id: userId }),
    usersOf: (organizationId) =>
      find('user_organization_associations', { organization_id: organizationId, disabled_at: null }).flatMap(
        (membership) => membership.user_id ?? [],
      ),
    sharesHours: (userId) => find('member_availability_sharing', { user_id: userId })[0]?.enabled !== 0,
  };

  /**
   * Payment groups are placed just before the commit, once for all of their transactions: a group lies in each bucket
   * in which one of them does, and may have hundreds.
   */
  const touchedPayments = new Set<string>();
  const touchPayment = ({ payment_group_id: id }: AnyRow) => {
    if (typeof id === 'string') touchedPayments.add(id);
  };

  const putInto = (table: TableName, row: AnyRow, buckets: readonly SyncBucket[]): boolean =>
    log.put(
      table,
      row.id,
      buckets.map((bucket) => ({ ...bucket, data: dataOf(table, row, bucket.without) })),
    );

  const place = (table: TableName, row: AnyRow) => {
    const buckets = bucketsOf(table, row, lookup, people);
    // The row's parent is gone: it stays in its buckets, as the history of a deleted appointment does.
    if (buckets.length === 0 && table !== 'payment_groups' && log.isPlaced(table, row.id)) return;
    if (!putInto(table, row, buckets)) return;
    touchPayment(row);
    for (const follower of followersOf(table)) placeAll(follower.table, { [follower.column]: row.id });
  };
  const placeAll = (table: TableName, where: Where) => {
    for (const row of find(table, where as never)) place(table, row as unknown as AnyRow);
  };

  /** Places rows again that depend on a person's row without a reference to it. */
  const placeAround = (table: TableName, row: AnyRow) => {
    const userId = row.user_id;
    if (typeof userId !== 'string') return;
    if (table === 'member_availability_sharing') placeAll('member_work_schedules', { user_id: userId });
    if (table !== 'user_organization_associations') return;
    placeAll('organizations', { id: String(row.organization_id) });
    for (const personal of personalTables) placeAll(personal.table, personal.ownedBy(userId));
  };

  store.beforeCommit(() => {
    for (const id of touchedPayments) {
      const payment = read('payment_groups', id);
      if (payment) place('payment_groups', payment as AnyRow);
    }
    touchedPayments.clear();
  });

  return {
    putInto,
    put: (table: TableName, row: AnyRow) => {
      if (table === 'payment_groups') touchedPayments.add(row.id);
      else place(table, row);
      placeAround(table, row);
    },
    remove: (table: TableName, row: AnyRow) => {
      // Devices remove rows only at the end of a download, and somebody whose ban is lifted has a whole clinic to
      // download. So the ban's columns are emptied instead: a ban without a user counts for nobody, at once.
      if (table === 'user_bans') putInto(table, { id: row.id }, log.bucketsOf(table, row.id));
      else log.remove(table, row.id);
      touchPayment(row);
      placeAround(table, row);
    },
  };
};
