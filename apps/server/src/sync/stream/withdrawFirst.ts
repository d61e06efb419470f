import { perStore } from '../../store/perStore.ts';
import { isUserScope } from '../../store/placesOf.ts';
import { bucketAt } from './bucketAt.ts';
import type { Bucket, Checkpoint } from './checkpoints.ts';

/** A device moves fewer within a moment. */
const MANY_OPERATIONS = 1000;

/**
 * Where somebody may no longer read much, their device needs seconds to take it away, and would show an open page for as
 * long. So it hears first of the withdrawn rights alone. Returns the checkpoint with these; undefined where there are
 * none, or where all is quickly done.
 *
 * New rights never come with it: the device would take it that it has all that they open.
 */
export const withdrawFirst = perStore((store) => {
  const selectFirst = store.sqlite
    .prepare<[string, number, number, number], number | null>(
      `select min(id) from sync_operations
       where kind = ? and bucket_id = ? and id > ? and id <= ? and table_name = 'resolved_permissions'`,
    )
    .pluck();
  const at = bucketAt(store);

  return (shown: Checkpoint, next: Checkpoint): Checkpoint | undefined => {
    const names = (buckets: readonly Bucket[]) => new Set(buckets.map(({ name }) => name));
    const [before, after] = [names(shown.buckets), names(next.buckets)];
    const moving = [
      ...shown.buckets.filter(({ name }) => !after.has(name)),
      ...next.buckets.filter(({ name }) => !before.has(name)),
    ];
    if (moving.reduce((sum, { operations }) => sum + operations, 0) < MANY_OPERATIONS) return undefined;

    for (const [index, bucket] of shown.buckets.entries()) {
      const latest = isUserScope(bucket.scope) && next.buckets.find(({ name }) => name === bucket.name);
      if (!latest || !selectFirst.get('REMOVE', latest.id, bucket.lastOperation, latest.lastOperation)) continue;
      const granted = selectFirst.get('PUT', latest.id, bucket.lastOperation, latest.lastOperation);
      const lastOperation = granted ? granted - 1 : latest.lastOperation;
      const own = at(latest, bucket, shown.lastOperation, lastOperation);
      if (!own || own.lastOperation === bucket.lastOperation) return undefined;
      return { ...shown, lastOperation, buckets: shown.buckets.with(index, own) };
    }
    return undefined;
  };
});
