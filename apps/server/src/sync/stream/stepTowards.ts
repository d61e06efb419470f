import { perStore } from '../../store/perStore.ts';
import { CHECKSUM_RANGE } from '../../store/syncLog.ts';
import type { Bucket, Checkpoint } from './checkpoints.ts';

/** What a device puts in its place within a moment, also where each row changes what can be searched. */
const STEP_OPERATIONS = 4000;

type Sum = { count: number; checksum: number; last: number | null };

/**
 * While a device applies what it has downloaded, it can save nothing. After a colleague's import of thousands of
 * patients that would take long, so the device gets there by intermediate checkpoints: each is the clinic's state after
 * some of the operations. Returns the one that follows `shown`, the last that the device was told to apply; that is
 * `next` unless there is much between them.
 */
export const stepTowards = perStore(({ sqlite }) => {
  const selectPlace = sqlite
    .prepare<[number, number, number], number>(
      'select id from sync_operations where bucket_id = ? and id > ? order by id limit 1 offset ?',
    )
    .pluck();
  const selectSum = sqlite.prepare<[number, number, number], Sum>(
    `select count(*) as count, coalesce(sum(checksum), 0) % ${CHECKSUM_RANGE} as checksum, max(id) as last
     from sync_operations where bucket_id = ? and id > ? and id <= ?`,
  );
  const selectTidied = sqlite.prepare<[number], number>('select tidied_at from sync_buckets where id = ?').pluck();

  return (shown: Checkpoint, next: Checkpoint): Checkpoint => {
    const known = new Map(shown.buckets.map((bucket) => [bucket.name, bucket]));
    const before = ({ name }: Bucket) => known.get(name) ?? { operations: 0, checksum: 0, lastOperation: 0 };
    const grown = next.buckets.filter((bucket) => before(bucket).lastOperation !== bucket.lastOperation);
    const growthOf = (bucket: Bucket) => bucket.operations - before(bucket).operations;
    const [largest] = grown.toSorted((a, b) => growthOf(b) - growthOf(a));
    if (!largest || growthOf(largest) < 2 * STEP_OPERATIONS) return next;
    const lastOperation = selectPlace.get(largest.id, shown.lastOperation, STEP_OPERATIONS);
    // The checksum of an intermediate state can't be calculated once the log behind it was compacted.
    const isTidied = ({ id }: Bucket) => (selectTidied.get(id) ?? 0) > shown.lastOperation;
    if (lastOperation === undefined || grown.some(isTidied)) return next;

    const buckets = next.buckets.map((bucket) => {
      if (bucket.lastOperation <= lastOperation) return bucket;
      const { operations, checksum, lastOperation: after } = before(bucket);
      const added = selectSum.get(bucket.id, after, lastOperation) as Sum;
      return {
        ...bucket,
        operations: operations + added.count,
        checksum: (checksum + added.checksum) % CHECKSUM_RANGE,
        lastOperation: added.last ?? after,
      };
    });
    // The device's own saves are confirmed only with all that they brought.
    return { lastOperation, writeCheckpoint: shown.writeCheckpoint, buckets };
  };
});
