import { type CommonPowerSyncDatabase, type LockContext, SyncStreamConnectionMethod } from '@powersync/common';
import { wrapPowerSyncWithKysely } from '@powersync/kysely-driver';
import { PowerSyncDatabase } from '@powersync/node';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { AppSchema } from '../../apps/clinic/src/library/data/AppSchema';
import { restoreServer } from '../../apps/clinic/src/library/data/restore/restoreServer';
import { configureFts } from '../../apps/clinic/src/library/data/search/configureFts';
import { adaptSqliteRecordForSupabaseUpload } from '../../apps/clinic/src/library/data/upload/adaptSqliteRecordForSupabaseUpload';
import { QuorvelaneAPIConnector } from '../../apps/clinic/src/library/data/upload/QuorvelaneAPIConnector';
import type { TestMember } from '../../apps/server/src/test/startTestServer.ts';

/** A change as the device that made it has queued it for the server. */
export type NotedChange = {
  memberId: string;
  clientChangeId: number;
  table: string;
  rowId: string;
  operation: 'PUT' | 'PATCH' | 'DELETE';
  values: Record<string, unknown>;
};

type Options = {
  name: string;
  member: TestMember;
  folder: string;
  url: string;
  /** The device's changes are numbered from here on, so that the history tells the devices of one person apart. */
  lastChangeId: number;
};

/** A device with the application's own schema and connector, in PowerSync's engine for Node. */
export const makeDevice = ({ name, member, folder, url, lastChangeId }: Options) => {
  const changes: NotedChange[] = [];
  let database: CommonPowerSyncDatabase;

  /** Without this, the device is offline. */
  const connect = () => {
    const connector = new QuorvelaneAPIConnector(
      url,
      { auth: member.auth },
      adaptSqliteRecordForSupabaseUpload,
      () => false,
      member.userId,
    );
    void database.connect(restoreServer(connector, database, member.userId), {
      connectionMethod: SyncStreamConnectionMethod.WEB_SOCKET,
      retryDelayMs: 50,
      crudUploadThrottleMs: 5,
    });
  };

  const open = async () => {
    database = new PowerSyncDatabase({
      schema: AppSchema,
      // PowerSync would log each lost connection, and here they are lost on purpose.
      logger: { log: () => {} },
      database: { dbFilename: `${name}.db`, dbLocation: folder },
    });
    await database.init();
    if (changes.length === 0) {
      await database.execute("insert into sqlite_sequence (name, seq) values ('ps_crud', ?)", [lastChangeId]);
    }
    await configureFts({ powersync: database });
    connect();
  };

  return {
    name,
    member,
    /** All that was ever written here. */
    changes: changes as readonly NotedChange[],
    open,
    close: () => database.close(),
    connect,
    disconnect: () => database.disconnect(),
    isConnected: () => database.currentStatus.connected,
    /** Leaves nothing on the device. To connect again is to sign in again. */
    signOut: () => database.disconnectAndClear(),
    /** The database as the application's writers and queries take it. */
    db: () => wrapPowerSyncWithKysely<ClinicDatabase>(database),
    all: <Row>(sql: string, parameters?: unknown[]) => database.getAll<Row>(sql, parameters),
    write: (work: (tx: LockContext) => Promise<unknown>) =>
      database.writeTransaction(async (tx) => {
        await work(tx);
        const queued = await tx.getAll<{ id: number; data: string }>(
          'select id, data from ps_crud where tx_id = (select max(tx_id) from ps_crud) and id > ?',
          [changes.at(-1)?.clientChangeId ?? 0],
        );
        for (const { id: clientChangeId, data } of queued) {
          const { op: operation, type: table, id: rowId, data: values = {} } = JSON.parse(data);
          changes.push({ memberId: member.memberId, clientChangeId, table, rowId, operation, values });
        }
      }),
  };
};

export type Device = ReturnType<typeof makeDevice>;
