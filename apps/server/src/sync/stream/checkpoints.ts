import { isBanned } from '../../operators/isBanned.ts';
import { isOfTreatments } from '../../rights/readRights.ts';
import { scopesOf } from '../../rights/scopesOf.ts';
import { BAN, userScope } from '../../store/bucketsOf.ts';
import { perStore } from '../../store/perStore.ts';
import type { Rows } from '../../store/rows.ts';
import { scopeNewsOf } from '../../store/scopeNews.ts';
import { wakeDevice } from './makeAlarm.ts';
import type { StreamToken } from './streamTokens.ts';

export type Bucket = {
  id: number;
  name: string;
  scope: string;
  audience: string;
  priority: number;
  year: number | null;
  checksum: number;
  operations: number;
  bytes: number;
  lastOperation: number;
};

export type Checkpoint = {
  lastOperation: number;
  /** The number of the device's last confirmed upload, or a later one. */
  writeCheckpoint: number;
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

/**
 * Priority 2 is for the present year: once a bucket's year is over, it comes later. Treatments don't: an appointment of
 * today may belong to one that was planned years ago.
 */
const priorityNow = (bucket: Bucket): Bucket => {
  const { priority, year, audience } = bucket;
  const isPast = year !== null && year < new Date().getUTCFullYear();
  return priority === 2 && isPast && !isOfTreatments(audience) ? { ...bucket, priority: 3 } : bucket;
};

/** Checkpoints, which say what a device may have at a moment, and the operations that bring it there. */
export const checkpointsOf = perStore((store) => {
  const { sqlite } = store;
  const selectBuckets = sqlite.prepare<[string], Bucket>(
    `select id, name, scope, audience, priority, year, checksum, operations, bytes, last_operation as lastOperation
     from sync_buckets where scope = ?`,
  );
  const selectTidied = sqlite.prepare<[number], number>('select tidied_at from sync_buckets where id = ?').pluck();
  const selectLast = sqlite
    .prepare<[], number>("select seq from sqlite_sequence where name = 'sync_operations'")
    .pluck();
  const selectOperations = sqlite.prepare<[number, number, number], Operation>(
    'select id, kind, table_name as "table", row_id as rowId, checksum, data from sync_operations where bucket_id = ? and id > ? and id <= ? order by id',
  );
  const selectNumber = sqlite
    .prepare<[string, string], number>('select number from sync_write_checkpoints where user_id = ? and client_id = ?')
    .pluck();
  const setNumber = sqlite.prepare('insert or replace into sync_write_checkpoints values (?, ?, ?)');
  /**
   * Each run of the server counts on from the time of its start. A device may still wait for a number that was lost
   * when the database was restored from a backup; until that came, it would show nothing new. Nobody confirms an upload
   * each millisecond, so every number of an earlier run is lower.
   */
  const firstNumber = Date.now();
  const numberOf = (userId: string, clientId: string) => Math.max(firstNumber, selectNumber.get(userId, clientId) ?? 0);

  const news = scopeNewsOf(store);
  const known = new Map<string, { state: string; buckets: readonly Bucket[] }>();
  /** Read once after each change, for all devices of a clinic. */
  const bucketsIn = (scope: string): readonly Bucket[] => {
    const state = news.stateOf(scope);
    const last = known.get(scope);
    if (last?.state === state) return last.buckets;
    const buckets = selectBuckets.all(scope);
    known.set(scope, { state, buckets });
    return buckets;
  };

  const readableScopes = (rows: Rows, { userId, isForBanned }: StreamToken): ReturnType<typeof scopesOf> =>
    isForBanned || isBanned(rows, userId)
      ? new Map([[userScope(userId), (audience) => audience === BAN]])
      : scopesOf(rows, userId);

  return {
    /**
     * Returns what tells, each time, what the device may have now and the scopes in which that can change. Rights are
     * looked up anew only when the user's own rows have changed: they follow from these alone.
     */
    follow: (rows: Rows, token: StreamToken, clientId: string): (() => [Checkpoint, scopes: string[]]) => {
      const ownScope = userScope(token.userId);
      let state: string | undefined;
      let scopes: ReturnType<typeof scopesOf> = new Map();
      return () => {
        const latest = news.stateOf(ownScope);
        if (latest !== state) scopes = readableScopes(rows, token);
        state = latest;
        const buckets = [...scopes].flatMap(([scope, isAmong]) =>
          bucketsIn(scope).filter(({ audience }) => isAmong(audience)),
        );
        const checkpoint = {
          lastOperation: selectLast.get() ?? 0,
          writeCheckpoint: numberOf(token.userId, clientId),
          buckets: buckets.map(priorityNow),
        };
        return [checkpoint, [...scopes.keys()]];
      };
    },

    /**
     * A bucket's next operations, as many as fit into one line, and whether there are more. Undefined when the
     * log was tidied after this checkpoint: it has no longer what led there.
     */
    operations: (bucketId: number, after: number, upTo: number, limits: { count: number; bytes: number }) => {
      if ((selectTidied.get(bucketId) ?? 0) > upTo) return undefined;
      const operations: Operation[] = [];
      let bytes = 0;
      for (const operation of selectOperations.iterate(bucketId, after, upTo)) {
        if (operations.length >= limits.count || bytes >= limits.bytes) return { operations, bytes, hasMore: true };
        operations.push(operation);
        bytes += Buffer.byteLength(operation.data ?? '');
      }
      return { operations, bytes, hasMore: false };
    },

    /**
     * Confirms what a device has uploaded so far: it shows the server's rows again once its stream brings the
     * number. Devices that count by themselves say which one they wait for. It is no news for any other device.
     */
    confirmUploads: (userId: string, clientId: string, wanted?: number): number => {
      const last = numberOf(userId, clientId);
      const number = wanted === undefined ? last + 1 : Math.max(last, wanted);
      // After a power cut, the next run counts on from a higher number.
      if (number !== last) store.aheadOfDisk(() => setNumber.run(userId, clientId, number));
      wakeDevice(store, clientId);
      return number;
    },
  };
});
