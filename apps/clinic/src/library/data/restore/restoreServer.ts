import type { CommonPowerSyncDatabase, PowerSyncBackendConnector } from '@powersync/common';
import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { isUnanswered } from '#/library/api/isUnanswered';
import { refusalCode } from '#/library/api/refusalCode';
import { createLogger } from '#/library/logging/createLogger';
import { readTokenClaims } from '#/library/session/readTokenClaims';
import { userSetting$ } from '#/library/storage/userSetting';
import { LONG_READ } from '#/utils/longRead';
import { type ApiClient, createApiClient } from '../upload/createApiClient';
import type { QuorvelaneAPIConnector } from '../upload/QuorvelaneAPIConnector';
import { completeServer$ } from '../usersOnDevice';
import { lastContact$ } from './lastContact';
import { metStartsOf } from './metStarts';
import { deleteLostRowsAgain } from './sentDeletions';

const ROWS_AT_ONCE = 200;

const logger = createLogger('PowerSync');

/** True from when this device met a server that had been restored from an older copy, until the user has read of it. */
export const isServerRestored$ = userSetting$('isServerPutBack', false);
/** The time of that copy; empty if the server doesn't know it. */
export const serverCopiedAt$ = userSetting$('serverCopiedAt', '');

type KeptRow = { table_name: string; id: string; value: Record<string, unknown>; operation?: number };

/** All tables, each after those to which its rows refer. */
const parentsFirst = (() => {
  const placed = new Set<TableName>();
  const withParents = (table: TableName): TableName[] => {
    if (placed.has(table)) return [];
    placed.add(table);
    const columns = Object.values(describe(table).columns);
    return [...columns.flatMap(({ to }) => (to ? withParents(to as TableName) : [])), table];
  };
  return syncedTableNames.flatMap(withParents);
})();

/** Tables that only a newer version knows come last. */
const placeOf = (table: string) => {
  const place = parentsFirst.indexOf(table as TableName);
  return place < 0 ? parentsFirst.length : place;
};

type OfTable = { table_name: string };
const byPlace = (one: OfTable, other: OfTable) => placeOf(one.table_name) - placeOf(other.table_name);

/**
 * The rows that this device received after a given operation, in batches. Sent before its treatment, an appointment
 * would lose it, and a payment would become credit.
 */
async function* readRowsAfter(database: CommonPowerSyncDatabase, gap: number): AsyncGenerator<KeptRow[]> {
  const received = `FROM ps_buckets JOIN ps_oplog ON ps_oplog.bucket = ps_buckets.id AND op_id > ?
    WHERE data IS NOT NULL ${LONG_READ}`;
  const tables = await database.getAll<OfTable>(`SELECT DISTINCT row_type AS table_name ${received}`, [gap]);
  for (const { table_name } of tables.sort(byPlace)) {
    for (let after = gap; ; ) {
      const rows = await database.getAll<{ id: string; data: string; operation: number }>(
        // The "+" keeps SQLite from reading all rows of the table by its index.
        `SELECT row_id AS id, data, op_id AS operation ${received} AND +row_type = ? ORDER BY op_id LIMIT ?`,
        [after, table_name, ROWS_AT_ONCE],
      );
      const last = rows.at(-1);
      if (!last) break;
      yield rows.map(({ id, data, operation }) => ({ table_name, id, value: JSON.parse(data), operation }));
      after = last.operation;
    }
  }
}

/**
 * Rows that were written here and uploaded, but have not come back by the sync yet. What still waits in the upload
 * queue is left to it: as whole rows, it would overwrite what colleagues changed, and a payment that was turned into
 * credit would count twice.
 */
const readRowsUnderWay = async (database: CommonPowerSyncDatabase): Promise<KeptRow[]> => {
  const written = await database.getAll<{ table_name: string; id: string }>(
    `SELECT row_type AS table_name, row_id AS id FROM ps_updated_rows
     WHERE (row_type, row_id) NOT IN (
       SELECT queued.data ->> 'type', queued.data ->> 'id' FROM ps_crud AS queued
       WHERE queued.data ->> 'op' = 'PUT' OR EXISTS (
         SELECT 1 FROM ps_oplog WHERE row_type = queued.data ->> 'type' AND row_id = queued.data ->> 'id'
       )
     )`,
  );
  const rows: KeptRow[] = [];
  for (const { table_name, id } of written.sort(byPlace)) {
    const [row] = await database.getAll<{ data: string }>(`SELECT data FROM "ps_data__${table_name}" WHERE id = ?`, [
      id,
    ]);
    if (row) rows.push({ table_name, id, value: JSON.parse(row.data) });
  }
  return rows;
};

/** Sends all rows that the server lacks; the engine would delete them. Returns how many the server took. */
const restoreRows = async (database: CommonPowerSyncDatabase, { sync }: ApiClient, gap: number) => {
  let count = 0;
  const send = async (rows: KeptRow[]) => {
    const refused: KeptRow[] = [];
    for (let start = 0; start < rows.length; start += ROWS_AT_ONCE) {
      const part = rows.slice(start, start + ROWS_AT_ONCE);
      const indexes = await sync.bringBack.mutate({ rows: part });
      refused.push(...indexes.flatMap((index) => part[index] ?? []));
      count += part.length - indexes.length;
    }
    return refused;
  };
  let waiting: KeptRow[] = [];
  for await (const rows of readRowsAfter(database, gap)) waiting.push(...(await send(rows)));
  waiting.push(...(await send(await readRowsUnderWay(database))));
  // A row is refused before the one that it belongs to is there, which may itself wait for another: the refused ones
  // are sent again as long as that helps.
  let before: number;
  do {
    before = waiting.length;
    waiting = await send(waiting);
  } while (waiting.length < before);
  return count;
};

/** Refusals that pass: the session ended, much was sent, or the server was started again in between. */
const PASSING = ['UNAUTHORIZED', 'TOO_MANY_REQUESTS', 'FORBIDDEN'];

/**
 * A step that only helps once all rows are safe. Without an answer it is taken again, with all others; any other failure
 * is logged, since it might come each time, and the device would never connect again.
 */
const tryToHelp = async <T>(step: Promise<T>): Promise<T | undefined> => {
  try {
    return await step;
  } catch (error) {
    if (isUnanswered(error) || PASSING.includes(refusalCode(error) ?? '')) throw error;
    logger.error('A restored server was not told everything', error);
    return undefined;
  }
};

/**
 * When the server was restarted, compares its history with this device's. If its database was restored from a backup,
 * this device may have rows that exist nowhere else any more. They are sent before the stream is opened.
 */
export const restoreServer = (
  connector: QuorvelaneAPIConnector,
  database: CommonPowerSyncDatabase,
  userId: string,
): PowerSyncBackendConnector & { hasServerAll(): Promise<boolean> } => {
  const meet = metStartsOf(database, userId);
  const server$ = completeServer$(userId);
  let restoredAt = 0;

  const restore = async (starts: string[]) => {
    const { data } = await connector.client.auth.getSession();
    const api = createApiClient(data.session?.access_token ?? '');
    const { last } = await database.get<{ last: number | null }>(
      "SELECT max(last_op) AS last FROM ps_buckets WHERE name <> '$local'",
    );
    const seenAt = lastContact$(userId).peek();
    const gap = await api.sync.findGap.query({
      starts,
      lastOperation: last ?? 0,
      syncedAt: seenAt ? new Date(seenAt) : database.currentStatus.lastSyncedAt,
    });
    if (gap === null) return;
    const count = await restoreRows(database, api, gap);
    logger.warn(`the server was restored from an older copy, and took ${count} rows from this device`);
    await tryToHelp(deleteLostRowsAgain(database, api));
    serverCopiedAt$.set((await tryToHelp(api.sync.copiedAt.query())) ?? '');
    isServerRestored$.set(true);
    // The engine's time is in whole seconds.
    restoredAt = Date.now() - (Date.now() % 1000);
  };

  const fetchCredentials = async () => {
    const credentials = await connector.fetchCredentials();
    const { start, banned } = readTokenClaims(credentials.token);
    // The server would refuse a banned user here, who would then never hear of the ban. It is asked once the ban ends.
    if (start && !banned) {
      await meet(start, restore);
      server$.set(start);
    }
    return credentials;
  };
  return {
    fetchCredentials,
    /** Asks the server now. Which photos it has lost, the device learns only from the next download. */
    hasServerAll: async () => {
      const { start = '' } = readTokenClaims((await fetchCredentials()).token);
      const syncedAt = database.currentStatus.lastSyncedAt?.getTime() ?? 0;
      return start === (server$.peek() ?? '') && syncedAt >= restoredAt;
    },
    uploadData: async (own) => {
      // The server's history is compared before anything is uploaded, since a gap couldn't be found afterwards. Errors
      // are ignored here: the upload meets them, too.
      if (!own.connected) await fetchCredentials().catch(() => {});
      await connector.uploadData(own);
    },
  };
};
