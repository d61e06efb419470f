import type { SyncStatus } from '@powersync/common';
import { lastStageOf } from '@quorvelane/domain/syncStages';

/**
 * Whether all rows of a priority are downloaded. If the device saves something during its first download, the engine
 * reports no priority as synced before the end. But the server sends the next stage only after this one, so its first
 * rows are a sign, too.
 */
export const haveArrived = (status: SyncStatus, priority: number): boolean => {
  const lastStage = lastStageOf(priority);
  if (status.statusForPriority(lastStage)?.hasSynced) return true;
  const progress = status.downloadProgress;
  const searched = progress?.untilPriority(lastStage);
  return searched?.downloadedFraction === 1 && (progress?.downloadedOperations ?? 0) > searched.downloadedOperations;
};
