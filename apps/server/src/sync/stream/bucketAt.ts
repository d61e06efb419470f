import { perStore } from '../../store/perStore.ts';
import { CHECKSUM_RANGE } from '../../store/syncLog.ts';
import type { Bucket } from './checkpoints.ts';

type Sum = { count: number; checksum: number; last: number | null };

/**
 * A bucket as it was after some operation, for a checkpoint between the one that a device was shown and the latest.
 * Undefined once the log behind it was compacted: its checksum can't be calculated any more.
 */
export const bucketAt = perStore(({ sqlite }) => {
  const selectSum = sqlite.prepare<[number, number, number], Sum>(
    `select count(*) as count, coalesce(sum(checksum), 0) % ${CHECKSUM_RANGE} as checksum, max(id) as last
     from sync_operations where bucket_id = ? and id > ? and id <= ?`,
  );
  const selectTidied = sqlite.prepare<[number], number>('select tidied_at from sync_buckets where id = ?').pluck();

  return (latest: Bucket, shown: Bucket | undefined, shownAt: number, operation: number): Bucket | undefined => {
    if ((selectTidied.get(latest.id) ?? 0) > shownAt) return undefined;
    if (latest.lastOperation <= operation) return latest;
    const { operations, checksum, lastOperation } = shown ?? { operations: 0, checksum: 0, lastOperation: 0 };
    const added = selectSum.get(latest.id, lastOperation, operation) as Sum;
    return {
      ...latest,
      operations: operations + added.count,
      checksum: (checksum + added.checksum) % CHECKSUM_RANGE,
      lastOperation: added.last ?? lastOperation,
    };
  };
});
