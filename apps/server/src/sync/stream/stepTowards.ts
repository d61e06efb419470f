import { perStore } from '../../store/perStore.ts';
import { bucketAt } from './bucketAt.ts';
import type { Bucket, Checkpoint } from './checkpoints.ts';

/** Operations that a device applies within a moment, even if each row also changes its search index. */
const STEP_OPERATIONS = 4000;

/**
 * While a device applies what it has downloaded, it can save nothing. After a colleague's import of thousands of
 * patients that would take long, so the device gets there by intermediate checkpoints: each is the clinic's state after
 * some of the operations. Returns the one that follows `shown`, the last that the device was told to apply; that is
 * `next` unless there is much between them.
 */
export const stepTowards = perStore((store) => {
  const selectPlace = store.sqlite
    .prepare<[number, number, number], number>(
      'select id from sync_operations where bucket_id = ? and id > ? order by id limit 1 offset ?',
    )
    .pluck();
  const at = bucketAt(store);

  return (shown: Checkpoint, next: Checkpoint): Checkpoint => {
    const known = new Map(shown.buckets.map((bucket) => [bucket.name, bucket]));
    const isNews = ({ name, lastOperation }: Bucket) => (known.get(name)?.lastOperation ?? 0) !== lastOperation;
    const growthOf = ({ name, operations }: Bucket) => operations - (known.get(name)?.operations ?? 0);
    const [largest] = next.buckets.filter(isNews).toSorted((a, b) => growthOf(b) - growthOf(a));
    if (!largest || growthOf(largest) < 2 * STEP_OPERATIONS) return next;
    const lastOperation = selectPlace.get(largest.id, shown.lastOperation, STEP_OPERATIONS);
    if (lastOperation === undefined) return next;

    const buckets = next.buckets.map((bucket) =>
      isNews(bucket) ? at(bucket, known.get(bucket.name), shown.lastOperation, lastOperation) : bucket,
    );
    if (!buckets.every((bucket) => bucket !== undefined)) return next;
    // The device's own saves are confirmed only by the last step, which has all that they brought.
    return { lastOperation, writeCheckpoint: shown.writeCheckpoint, buckets };
  };
});
