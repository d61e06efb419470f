import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { inSteps, untilDone } from '../../jobs/inSteps.ts';
import type { Services } from '../../services.ts';
import { quote } from '../../store/clinicTables.ts';
import type { Store } from '../../store/store.ts';
import { syncLogOf } from '../../store/syncLog.ts';

/** Deleted last, since they tell who owns the clinic: a deletion that was interrupted can be resumed. */
const LAST_TABLES: readonly TableName[] = ['organizations', 'user_organization_associations'];

const clinicTables = syncedTableNames.filter(
  (table) => 'organization_id' in describe(table).columns && !LAST_TABLES.includes(table),
);

const PAGE_ROWS = 500;

/** The ids of the rows that name the clinic itself, read by their index while they are deleted. */
function* idsOf({ sqlite }: Store, table: TableName, organizationId: string) {
  const select = sqlite
    .prepare<[string, string, number], string>(
      `select id from ${quote(table)} where organization_id = ? and id > ? order by id limit ?`,
    )
    .pluck();
  let page = select.all(organizationId, '', PAGE_ROWS);
  while (page.length > 0) {
    yield* page;
    page = select.all(organizationId, page.at(-1) ?? '', PAGE_ROWS);
  }
}

/** Deletes all rows of a clinic but itself and its members, in short steps. */
export const emptyClinic = async (
  { rows, store }: Pick<Services, 'rows' | 'store'>,
  organizationId: string,
  signal: AbortSignal,
): Promise<void> => {
  const log = syncLogOf(store);
  const removeAll = (table: TableName) =>
    inSteps(store, signal, idsOf(store, table, organizationId), (id) => rows.remove(table, id));

  // The log is retired first, or every single row would be logged as deleted for devices that lose all of it at once.
  store.transaction(() => log.retire(organizationId));
  // Payments go before the transactions in them: each of those that goes would place its payment again.
  await removeAll('payment_groups');
  await inSteps(store, signal, log.rowsOf(organizationId, { isRetired: true }), (placed) => {
    const { table, rowId } = placed;
    log.removeRetired(organizationId, placed);
    // The log also has people's own rows: their profiles, calendars and pictures.
    const isPersonal = !describe(table).clinicBy || (table === 'files' && !rows.read(table, rowId)?.organization_id);
    if (!isPersonal && !LAST_TABLES.includes(table)) rows.remove(table, rowId);
  });
  // Rows that no member may read are in no bucket.
  for (const table of clinicTables) await removeAll(table);
  await untilDone(store, signal, () => log.forgetRetired(organizationId));
};
