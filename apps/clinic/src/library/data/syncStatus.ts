import type { SyncStatus } from '@powersync/common';

/** The engine's status, with defaults for missing values. */
export type StatusSnapshot = {
  connected: boolean;
  connecting: boolean;
  dataFlowStatus: { downloading: boolean; uploading: boolean; downloadError?: Error; uploadError?: Error };
  lastSyncedAt?: Date;
  hasSynced?: boolean;
};

/** Stages of the first download. The last brings documents' thumbnails; `isFirstSyncCompleted` stands for all else. */
export const SYNC_PRIORITIES = [1, 2, 4] as const;
export type SyncPriority = (typeof SYNC_PRIORITIES)[number];

/** The state of one user's data on this device. */
export type SystemStatus = Omit<StatusSnapshot, 'hasSynced'> & {
  hasSynced: boolean;
  isFirstSyncCompleted: boolean;
  /** See `trackCompleteRights`. */
  completeRights: readonly string[] | null;
  prioritySyncCompletion: Record<SyncPriority, boolean>;
  isInitialSyncInProgress: boolean;
  /** The number of changes in the upload queue, not of transactions. */
  pendingUploadCount: number;
};

/** Roughly the start of the application: this file is loaded before anything is synced. */
const startedAt = Date.now();

/**
 * Whether other devices' changes were downloaded since the application was started. The engine's time is in whole
 * seconds.
 */
export const hasSyncedSinceStart = ({ lastSyncedAt }: Pick<StatusSnapshot, 'lastSyncedAt'>): boolean =>
  (lastSyncedAt?.getTime() ?? 0) >= startedAt - (startedAt % 1000);

export const snapshotPowerSyncStatus = (status?: SyncStatus): StatusSnapshot => ({
  connected: status?.connected ?? false,
  connecting: status?.connecting ?? false,
  dataFlowStatus: {
    downloading: status?.dataFlowStatus?.downloading ?? false,
    uploading: status?.dataFlowStatus?.uploading ?? false,
    downloadError: status?.dataFlowStatus?.downloadError,
    uploadError: status?.dataFlowStatus?.uploadError,
  },
  lastSyncedAt: status?.lastSyncedAt,
  hasSynced: status?.hasSynced,
});

export const describeSystemStatus = (
  { connected, connecting, dataFlowStatus, lastSyncedAt }: StatusSnapshot,
  isFirstSyncCompleted: boolean,
  isPrioritySynced: (priority: SyncPriority) => boolean,
  pendingUploadCount: number,
  completeRights: readonly string[] | null = null,
): SystemStatus => {
  const syncedAt = lastSyncedAt ?? (isFirstSyncCompleted ? new Date() : undefined);
  return {
    connected,
    connecting,
    dataFlowStatus,
    lastSyncedAt: syncedAt,
    hasSynced: syncedAt !== undefined,
    isFirstSyncCompleted,
    completeRights,
    prioritySyncCompletion: {
      1: isFirstSyncCompleted || isPrioritySynced(1),
      2: isFirstSyncCompleted || isPrioritySynced(2),
      4: isPrioritySynced(4),
    },
    isInitialSyncInProgress: !isFirstSyncCompleted,
    pendingUploadCount,
  };
};
