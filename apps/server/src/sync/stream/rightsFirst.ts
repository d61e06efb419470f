import { isUserScope } from '../../store/bucketsOf.ts';
import { perStore } from '../../store/perStore.ts';
import { bucketAt } from './bucketAt.ts';
import type { Bucket, Checkpoint } from './checkpoints.ts';

/** A device exchanges fewer operations within a moment: then rights and rows may arrive together. */
const MANY_OPERATIONS = 1000;

type RightsAlone = {
  checkpoint: Checkpoint;
  /** New rights come as a partial checkpoint: after a complete one, the device would think that it has their rows. */
  isPart: boolean;
  /** Buckets that the device may no longer have, and removes later. */
  leftBehind: readonly Bucket[];
};

/**
 * When somebody's rights open or close much, their device needs seconds to exchange the rows, and open pages would
 * follow the new rights only afterwards. So the device first gets the rights alone: the withdrawn ones, then the new
 * ones. Returns the checkpoint with these; undefined when no rights have changed, or when all is quickly done.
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
      // A partial checkpoint removes nothing on the device: withdrawn rights would stay there beside the new ones.
      if (withdrawn && granted && granted < withdrawn) return undefined;
      const scopes = new Set(shown.buckets.map(({ scope }) => scope));
      // Somebody who joins a clinic needs its settings together with the rights.
      if (!withdrawn && !opened.every(({ scope }) => scopes.has(scope))) return undefined;
      const lastOperation = withdrawn && granted ? granted - 1 : latest.lastOperation;
      // What colleagues saved up to then comes along: later, the device would skip it as older than what it has
      // applied.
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
