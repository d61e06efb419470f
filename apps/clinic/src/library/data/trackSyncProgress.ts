import { type Observable, observable } from '@legendapp/state';
import type { CommonPowerSyncDatabase, SyncStatus } from '@powersync/common';
import { pause } from '#/utils/pause';
import { createLogger } from '../logging/createLogger';
import { KVStorage } from '../storage/KVStorage';
import { persistedUser$ } from '../storage/persisted';
import { followOtherTabs } from './followOtherTabs';
import { haveArrived } from './haveArrived';
import {
  describeSystemStatus,
  type StatusSnapshot,
  SYNC_PRIORITIES,
  type SyncPriority,
  type SystemStatus,
  snapshotPowerSyncStatus,
} from './syncStatus';
import { trackCompleteRights } from './trackCompleteRights';

const AFTER_FIRST_SYNC_PAUSE_MS = 50;

const logger = createLogger('PowerSync');

/** The application opens with the newest patients; the older ones arrive while somebody looks at them. */
const FIRST_STAGE = 1;

const isThere = (status: SyncStatus, priority: SyncPriority) =>
  priority === 1 ? status.statusForPriority(FIRST_STAGE)?.hasSynced === true : haveArrived(status, priority);

/**
 * How far the device is in step with the server: what the engine reports now, and flags for the parts of the first
 * download that are complete. The flags are persisted, so a start without a network knows at once what is there.
 */
export const trackSyncProgress = async (userId: string, pendingUploadCount$: Observable<number>) => {
  const olderFlag = await new KVStorage(`${userId}.powersync`).getItem('isFirstSyncCompleted');
  const flag = (name: string) => persistedUser$(userId, `${userId}.${name}`, olderFlag === 'true');
  const isFirstSyncCompleted$ = flag('isFirstSyncCompleted');
  const isPrioritySynced$ = {
    1: flag('isPriorityOneSyncCompleted'),
    2: flag('isPriorityTwoSyncCompleted'),
    4: flag('isPriorityFourSyncCompleted'),
  };
  const snapshot$ = observable<StatusSnapshot>(snapshotPowerSyncStatus());
  const rights = trackCompleteRights(userId);
  const otherTabs = followOtherTabs(userId, snapshot$.connected);
  const status$ = observable(() =>
    describeSystemStatus(
      { ...snapshot$.get(), connected: snapshot$.connected.get() || otherTabs.isAnyConnected$.get() },
      isFirstSyncCompleted$.get(),
      (priority) => isPrioritySynced$[priority].get(),
      pendingUploadCount$.get(),
      rights.completeRights$.get(),
    ),
  ) as unknown as Observable<SystemStatus>;

  return {
    isFirstSyncCompleted$,
    isPrioritySynced$,
    status$,
    followRights: rights.follow,
    stop: otherTabs.stop,

    noteEngineStatus(status: SyncStatus) {
      snapshot$.set(snapshotPowerSyncStatus(status));
      for (const priority of SYNC_PRIORITIES) {
        if (isThere(status, priority)) isPrioritySynced$[priority].set(true);
      }
    },

    /** Waits for each part of the first download but the pictures, and sets its flag. */
    async followFirstSync(powersync: CommonPowerSyncDatabase, signal: AbortSignal) {
      const setAfterFirstSync = async (flag$: Observable<boolean>, priority?: 1 | 2) => {
        if (flag$.peek()) return;
        try {
          if (priority === 1) await powersync.waitForFirstSync({ signal, priority: FIRST_STAGE });
          else await powersync.waitForStatus((status) => haveArrived(status, priority ?? 3), signal);
          if (signal.aborted) return;
          if (priority) await pause(AFTER_FIRST_SYNC_PAUSE_MS);
          flag$.set(true);
        } catch (error) {
          logger.warn('The first sync did not complete', error);
        }
      };
      for (const priority of [1, 2] as const) await setAfterFirstSync(isPrioritySynced$[priority], priority);
      await setAfterFirstSync(isFirstSyncCompleted$);
    },

    /** Clears all flags, once the data has been removed from the device. */
    reset() {
      isFirstSyncCompleted$.set(false);
      rights.completeRights$.set(null);
      for (const priority of SYNC_PRIORITIES) isPrioritySynced$[priority].set(false);
    },
  };
};

export type SyncProgress = Awaited<ReturnType<typeof trackSyncProgress>>;
