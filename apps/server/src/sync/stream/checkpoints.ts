import { mayRead } from '@quorvelane/domain/readRights';
import { rightsOf } from '../../rights/rightsOf.ts';
import { perStore } from '../../store/perStore.ts';
import { BAN, EVERYBODY, userScope } from '../../store/placesOf.ts';
import type { Rows } from '../../store/rows.ts';
import type { Bucket } from '../../store/syncLog.ts';
import type { StreamToken } from './streamTokens.ts';

export type Checkpoint = {
  lastOperation: number;
  /** The number of the device's last confirmed upload. */
  writeCheckpoint: number | undefined;
  buckets: Bucket[];
};

export type Operation = {
  id: number;
  kind: 'PUT' | 'REMOVE' | 'CLEAR';
  table: string | null;
  rowId: string | null;
  checksum: number;
  data: string | null;
};

/** Old rows come last, and what was this year's becomes old by itself. */
const priorityNow = (bucket: Bucket): Bucket =>
  bucket.year !== null && bucket.year < new Date().getUTCFullYear() ? { ...bucket, priority: 3 } : bucket;

/** What a device may have at a moment, and the operations that bring it there. */
export const checkpointsOf = perStore((store) => {
  const { sqlite } = store;
  sqlite.exec(`
    create table if not exists sync_write_checkpoints (
      user_id text not null, client_id text not null, number integer not null, primary key (user_id, client_id)
    ) strict, without rowid;
  `);
  const selectBuckets = sqlite.prepare<[string], Bucket>(
    'select id, name, scope, audience, priority, year, checksum, operations, last_operation as lastOperation from sync_buckets where scope = ?',
  );
  const selectLast = sqlite
    .prepare<[], number>("select seq from sqlite_sequence where name = 'sync_operations'")
    .pluck();
  const selectOperations = sqlite.prepare<[number, number, number], Operation>(
    'select id, kind, table_name as "table", row_id as rowId, checksum, data from sync_operations where bucket_id = ? and id > ? and id <= ? order by id',
  );
  const selectNumber = sqlite
    .prepare<[string, string], number>('select number from sync_write_checkpoints where user_id = ? and client_id = ?')
    .pluck();
  const raiseNumber = sqlite
    .prepare<[string, string, number, number], number>(
      `insert into sync_write_checkpoints values (?, ?, ?) on conflict do update set number = max(number + 1, ?) returning number`,
    )
    .pluck();

  const bucketsOf = (rows: Rows, { userId, isBanned }: StreamToken): Bucket[] => {
    const own = selectBuckets.all(userScope(userId));
    if (isBanned) return own.filter((bucket) => bucket.audience === BAN);
    const clinics = rows.find('user_organization_associations', { user_id: userId, disabled_at: null });
    return [
      ...selectBuckets.all(EVERYBODY),
      ...own,
      ...clinics.flatMap(({ organization_id }) => {
        if (!organization_id || rows.read('organizations', organization_id)?.banned_at) return [];
        const viewer = rightsOf(rows, userId, organization_id);
        return viewer ? selectBuckets.all(organization_id).filter(({ audience }) => mayRead(audience, viewer)) : [];
      }),
    ];
  };

  return {
    read: (rows: Rows, token: StreamToken, clientId: string): Checkpoint => ({
      lastOperation: selectLast.get() ?? 0,
      writeCheckpoint: selectNumber.get(token.userId, clientId),
      buckets: bucketsOf(rows, token).map(priorityNow),
    }),

    /** A bucket's next operations, as many as fit into one line, and whether there are more. */
    operations: (bucketId: number, after: number, upTo: number, limits: { count: number; bytes: number }) => {
      const operations: Operation[] = [];
      let bytes = 0;
      for (const operation of selectOperations.iterate(bucketId, after, upTo)) {
        if (operations.length >= limits.count || bytes >= limits.bytes) return { operations, hasMore: true };
        operations.push(operation);
        bytes += operation.data?.length ?? 0;
      }
      return { operations, hasMore: false };
    },

    /** Confirms what a device has uploaded so far: a number that only rises, at least `wanted`. */
    confirmUploads: (userId: string, clientId: string, wanted = 1): number =>
      store.transaction(() => raiseNumber.get(userId, clientId, wanted, wanted) as number),
  };
});
