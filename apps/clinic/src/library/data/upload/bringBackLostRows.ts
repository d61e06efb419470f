import type { CommonPowerSyncDatabase, PowerSyncBackendConnector } from '@powersync/common';
import { createLogger } from '../../logging/createLogger';
import { readTokenClaims } from '../../session/readTokenClaims';
import { persistedUser$ } from '../../storage/persisted';
import { userSetting$ } from '../../storage/userSetting';
import { type ApiClient, createApiClient } from './createApiClient';
import type { QuorvelaneAPIConnector } from './QuorvelaneAPIConnector';

const REMEMBERED_STARTS = 20;
const ROWS_AT_ONCE = 200;

const logger = createLogger('PowerSync');

/** True from when this device gave rows back to the server until the user has read about it. */
export const isServerPutBack$ = userSetting$('isServerPutBack', false);

type KeptRow = { table_name: string; id: string; value: Record<string, unknown> };

/** What came to this device after an operation, a part at a time and in its order. */
async function* readRowsAfter(database: CommonPowerSyncDatabase, gap: number): AsyncGenerator<KeptRow[]> {
  for (let after = gap; ; ) {
    const rows = await database.getAll<{ table_name: string; id: string; data: string; operation: number }>(
      `SELECT row_type AS table_name, row_id AS id, data, op_id AS operation FROM ps_buckets
       JOIN ps_oplog ON ps_oplog.bucket = ps_buckets.id AND op_id > ?
       WHERE data IS NOT NULL ORDER BY op_id LIMIT ?`,
      [after, ROWS_AT_ONCE],
    );
    const last = rows.at(-1);
    if (!last) return;
    yield rows.map(({ table_name, id, data }) => ({ table_name, id, value: JSON.parse(data) }));
    after = last.operation;
  }
}

/** What was written here and sent, but has not come back yet: it lies in the device's own tables alone. */
const readRowsUnderWay = async (database: CommonPowerSyncDatabase): Promise<KeptRow[]> => {
  const written = await database.getAll<{ table_name: string; id: string }>(
    'SELECT row_type AS table_name, row_id AS id FROM ps_updated_rows',
  );
  const rows: KeptRow[] = [];
  for (const { table_name, id } of written) {
    const [row] = await database.getAll<{ data: string }>(`SELECT data FROM "ps_data__${table_name}" WHERE id = ?`, [
      id,
    ]);
    if (row) rows.push({ table_name, id, value: JSON.parse(row.data) });
  }
  return rows;
};

/** Gives back all that the server lacks; the engine would drop it. Returns how many rows the server took. */
const giveBack = async (database: CommonPowerSyncDatabase, { sync }: ApiClient, gap: number) => {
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
  const waiting: KeptRow[] = [];
  for await (const rows of readRowsAfter(database, gap)) waiting.push(...(await send(rows)));
  waiting.push(...(await send(await readRowsUnderWay(database))));
  // What a row belongs to may have come after it.
  await send(waiting);
  return count;
};

/**
 * Compares the past with the server's whenever the server was started again. Its database may have been put back
 * from an older copy; then this device has rows that exist nowhere else any more, and gives them back before the
 * stream is opened.
 */
export const bringBackLostRows = (
  connector: QuorvelaneAPIConnector,
  database: CommonPowerSyncDatabase,
  userId: string,
): PowerSyncBackendConnector => {
  const starts$ = persistedUser$<string[]>(userId, 'serverStarts', []);

  const meet = async (start: string) => {
    const starts = starts$.peek();
    if (starts[0] === start) return;
    if (starts.length > 0) {
      const { data } = await connector.client.auth.getSession();
      const api = createApiClient(data.session?.access_token ?? '');
      const { last } = await database.get<{ last: number | null }>(
        "SELECT max(last_op) AS last FROM ps_buckets WHERE name <> '$local'",
      );
      const gap = await api.sync.findGap.query({ starts, lastOperation: last ?? 0 });
      if (gap !== null) {
        const count = await giveBack(database, api, gap);
        logger.warn(`the server was put back from an older copy; ${count} rows were given back`);
        if (count > 0) isServerPutBack$.set(true);
      }
    }
    starts$.set([start, ...starts].slice(0, REMEMBERED_STARTS));
  };

  const fetchCredentials = async () => {
    const credentials = await connector.fetchCredentials();
    const { start } = readTokenClaims(credentials.token);
    if (start) await meet(start);
    return credentials;
  };
  return {
    fetchCredentials,
    uploadData: async (own) => {
      // What is sent to a run of the server that this device has not met could not be missed later. Whatever keeps
      // the two from meeting shows in the upload too.
      if (!own.connected) await fetchCredentials().catch(() => {});
      await connector.uploadData(own);
    },
  };
};
