import { crc32 } from 'node:zlib';
import type { TableName } from '@quorvelane/domain/tables';
import { closedToMembersOf, type SyncBucket } from './bucketsOf.ts';
import { perStore } from './perStore.ts';
import { scopeNewsOf } from './scopeNews.ts';

/** Checksums are 32-bit numbers, and so are their sums. */
export const CHECKSUM_RANGE = 2 ** 32;

/** The operation that holds a row in a bucket. */
type Living = { id: number; bucketId: number; data: string };
/** `id` is that of the operation, not the row's. */
type PlacedRow = { id: number; table: TableName; rowId: string };

/** Operations that are read or removed at once. */
const BATCH_SIZE = 200;
const retiredScope = (scope: string) => `retired:${scope}`;

/**
 * The operations that devices download, bucket by bucket. A row lies in a bucket as long as one of its operations
 * there is living: the newest, unless it took the row out.
 */
export const syncLogOf = perStore((store) => {
  const { sqlite, databaseId } = store;
  const news = scopeNewsOf(store);
  const findBucket = sqlite.prepare<[string], number>('select id from sync_buckets where name = ?').pluck();
  const addBucket = sqlite.prepare(
    'insert into sync_buckets (name, scope, audience, priority, year) values (@name, @scope, @audience, @priority, @year)',
  );
  const addOperation = sqlite.prepare(
    'insert into sync_operations (bucket_id, kind, table_name, row_id, checksum, data, is_living) values (?, ?, ?, ?, ?, ?, ?)',
  );
  const countOperation = sqlite
    .prepare<[number, number, number | bigint, number, number], string>(
      `update sync_buckets set checksum = (checksum + ?) % ${CHECKSUM_RANGE}, operations = operations + 1,
       living = living + ?, last_operation = ?, bytes = bytes + ? where id = ? returning scope`,
    )
    .pluck();
  const findLiving = sqlite.prepare<[string, string], Living>(
    `select id, bucket_id as bucketId, data from sync_operations
     where table_name = ? and row_id = ? and is_living = 1`,
  );
  const selectBucketsOf = sqlite.prepare<[string, string], SyncBucket>(
    `select scope, audience, priority, year from sync_operations join sync_buckets on sync_buckets.id = bucket_id
     where table_name = ? and row_id = ? and is_living = 1`,
  );
  const removeOperations = sqlite.prepare(
    'delete from sync_operations where bucket_id in (select id from sync_buckets where scope = ?)',
  );
  // `operations = 0`, or `tidyLog` would compact buckets that nobody downloads any more.
  const retireBuckets = sqlite.prepare(
    "update sync_buckets set scope = @retired, name = @retired || '/' || id, operations = 0, living = 0 where scope = @scope",
  );
  const selectBuckets = sqlite.prepare<[string], { id: number; audience: string }>(
    'select id, audience from sync_buckets where scope = ?',
  );
  const selectSize = sqlite.prepare<[string], { rows: number; bytes: number }>(
    'select coalesce(sum(living), 0) as rows, coalesce(sum(bytes), 0) as bytes from sync_buckets where scope = ?',
  );
  const selectRows = sqlite.prepare<[number, number, number], PlacedRow>(
    `select id, table_name as "table", row_id as rowId from sync_operations
     where bucket_id = ? and id > ? and is_living = 1 order by id limit ?`,
  );
  const removeLiving = sqlite.prepare(
    `delete from sync_operations where table_name = ? and row_id = ? and is_living = 1
       and exists (select 1 from sync_buckets where id = bucket_id and scope = ?)`,
  );
  const removeBatch = sqlite.prepare(
    'delete from sync_operations where id in (select id from sync_operations where bucket_id = ? order by id limit ?)',
  );
  const removeBuckets = sqlite.prepare('delete from sync_buckets where scope = ?');
  const retire = sqlite.prepare('update sync_operations set is_living = 0 where id = ?');

  const bucketIdOf = ({ scope, audience, priority, year }: SyncBucket) => {
    const name = [databaseId, scope, audience, priority, ...(year ? [year] : [])].join('/');
    return findBucket.get(name) ?? Number(addBucket.run({ name, scope, audience, priority, year }).lastInsertRowid);
  };

  const log = (bucketId: number, table: string, rowId: string, data: string | null, before: Living | undefined) => {
    if (before) retire.run(before.id);
    const kind = data === null ? 'REMOVE' : 'PUT';
    const checksum = crc32(`${kind}${table}${rowId}${data ?? ''}`);
    const isLiving = data === null ? 0 : 1;
    const { lastInsertRowid } = addOperation.run(bucketId, kind, table, rowId, checksum, data, isLiving);
    const bytes = Buffer.byteLength(data ?? '');
    const scope = countOperation.get(checksum, isLiving - (before ? 1 : 0), lastInsertRowid, bytes, bucketId);
    if (scope) news.add(scope);
  };

  return {
    isPlaced: (table: TableName, rowId: string): boolean => findLiving.get(table, rowId) !== undefined,

    /** The buckets in which the row lies. */
    bucketsOf: (table: TableName, rowId: string) => selectBucketsOf.all(table, rowId),

    /** Puts the row's new data into its buckets and takes it out of those that it left; true when it moved. */
    put: (table: TableName, rowId: string, buckets: readonly (SyncBucket & { data: string })[]): boolean => {
      const left = new Map(findLiving.all(table, rowId).map((living) => [living.bucketId, living]));
      let hasMoved = false;
      const entered = new Map(buckets.map((bucket) => [bucketIdOf(bucket), bucket.data]));
      for (const [bucketId, data] of entered) {
        const before = left.get(bucketId);
        left.delete(bucketId);
        if (before?.data === data) continue;
        log(bucketId, table, rowId, data, before);
        hasMoved ||= !before;
      }
      for (const before of left.values()) log(before.bucketId, table, rowId, null, before);
      return hasMoved || left.size > 0;
    },

    remove: (table: TableName, rowId: string) => {
      for (const before of findLiving.all(table, rowId)) log(before.bucketId, table, rowId, null, before);
    },

    /** Deletes all buckets of a deleted user. Rows that are only removed stay in the log for a while. */
    forget: (scope: string) => {
      news.add(scope);
      removeOperations.run(scope);
      removeBuckets.run(scope);
    },

    /**
     * Takes all buckets of a clinic from its devices at once. What is in them can then be removed bit by bit: by
     * `removeRetired` with each row, and at the end by `forgetRetired`.
     */
    retire: (scope: string): void => {
      news.add(scope);
      retireBuckets.run({ scope, retired: retiredScope(scope) });
    },
    /**
     * The rows that a clinic's members have, also while they change; a row can come several times. With `isRetired`
     * those of its retired buckets.
     */
    *rowsOf(scope: string, { isRetired = false } = {}): Generator<PlacedRow> {
      for (const { id, audience } of selectBuckets.all(isRetired ? retiredScope(scope) : scope)) {
        // Buckets for outsiders hold the hours that the clinic's members have in other clinics.
        if (closedToMembersOf(audience)) continue;
        let page = selectRows.all(id, 0, BATCH_SIZE);
        while (page.length > 0) {
          yield* page;
          page = selectRows.all(id, page.at(-1)?.id ?? 0, BATCH_SIZE);
        }
      }
    },
    /** How many rows `rowsOf` yields, and how many bytes their data has. */
    sizeOf: (scope: string): { rows: number; bytes: number } => selectSize.get(scope) ?? { rows: 0, bytes: 0 },
    removeRetired: (scope: string, { table, rowId }: PlacedRow): void =>
      void removeLiving.run(table, rowId, retiredScope(scope)),
    /** Forgets a little of the retired buckets; false when nothing is left. */
    forgetRetired: (scope: string): boolean => {
      const retired = retiredScope(scope);
      for (const { id } of selectBuckets.all(retired)) if (removeBatch.run(id, BATCH_SIZE).changes > 0) return true;
      removeBuckets.run(retired);
      return false;
    },

    /** Logs the row again as it is, so that its old operation can go. */
    repeat: ({ table, rowId, ...living }: Living & { table: string; rowId: string }) =>
      log(living.bucketId, table, rowId, living.data, living),
  };
});
