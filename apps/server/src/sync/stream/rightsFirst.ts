import { perStore } from '../../store/perStore.ts';
import { isUserScope } from '../../store/placesOf.ts';
import { bucketAt } from './bucketAt.ts';
import type { Bucket, Checkpoint } from './checkpoints.ts';

/** A device moves fewer within a moment. */
const MANY_OPERATIONS = 1000;

type RightsAlone = {
  checkpoint: Checkpoint;
  /** New rights are shown as a part: else the device would take it that it has all that they open. */
  isPart: boolean;
  /** What the device may no longer have, and gives up later. */
  leftBehind: readonly Bucket[];
};

/**
 * Where somebody may read much from now on, or no longer, their device needs seconds to exchange the rows, and would show
 * an open page for as long. So it hears first of the rights alone: of the withdrawn ones, then of the new ones. Returns
 * the checkpoint with these; undefined where there are none, or where all is quickly done.
 */
export const rightsFirst = perStore((store) => {
  const selectFirst = store.sqlite
    .prepare<[string, number, number, number], number | null>(
      `select min(id) from sync_operations
       where kind = ? and bucket_id = ? and id > ? and id <= ? and table_name = 'resolved_permissions'`,
    )
    .pluck();
  const at = bucketAt(store);

  return (shown: Checkpoint, next: Checkpoint): RightsAlone | undefined => {
    const names = (buckets: readonly Bucket[]) => new Set(buckets.map(({ name }) => name));
    const [before, after] = [names(shown.buckets), names(next.buckets)];
    const opened = next.buckets.filter(({ name }) => !before.has(name));
    const leftBehind = shown.buckets.filter(({ name }) => !after.has(name));
    const moving = [...opened, ...leftBehind];
    if (moving.reduce((sum, { operations }) => sum + operations, 0) < MANY_OPERATIONS) return undefined;

    const latestOf = new Map(next.buckets.map((bucket) => [bucket.name, bucket]));
    for (const bucket of shown.buckets) {
      const latest = isUserScope(bucket.scope) && latestOf.get(bucket.name);
      if (!latest) continue;
      const first = (kind: string) => selectFirst.get(kind, latest.id, bucket.lastOperation, latest.lastOperation);
      const [withdrawn, granted] = [first('REMOVE'), first('PUT')];
      if (!withdrawn && !granted) continue;
      // The device takes nothing away with a part: it would show rights that are withdrawn beside new ones.
      if (withdrawn && granted && granted < withdrawn) return undefined;
      const scopes = new Set(shown.buckets.map(({ scope }) => scope));
      // Whoever joins a clinic needs its settings, too.
      if (!withdrawn && !opened.every(({ scope }) => scopes.has(scope))) return undefined;
      const lastOperation = withdrawn && granted ? granted - 1 : latest.lastOperation;
      // What colleagues saved up to then comes along: the device passes over operations older than what it has applied.
      const buckets = shown.buckets.map((known) => {
        const now = latestOf.get(known.name);
        return now ? at(now, known, shown.lastOperation, lastOperation) : known;
      });
      if (!buckets.every((known) => known !== undefined)) return undefined;
      return { checkpoint: { ...shown, lastOperation, buckets }, isPart: !withdrawn, leftBehind };
    }
    return undefined;
  };
});
