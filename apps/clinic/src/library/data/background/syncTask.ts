/*
 * Defines the sync that the operating system runs in the background. `run` shows a notification,
 * has `sync` wait for the data system and then for a status with nothing left to transfer, and
 * removes the notification however that ended. Success is told by the returned boolean, so a
 * failed sync doesn't reject.
 */
import type { BackgroundTaskDefinition } from '#/device/backgroundTasks';
import { clearSyncNotification, showSyncNotification } from '#/device/syncNotification';
import { createLogger } from '#/library/logging/createLogger';
import type { PowerSyncSystem } from '../PowerSyncSystem';
import { waitForReadySystem } from './waitForReadySystem';

export const backgroundTaskIntervalMinutes = 15;

const logger = createLogger('Background Task/Sync');

/** Resolves at the next status in which nothing is being downloaded or uploaded. */
const whenSynced = (system: PowerSyncSystem) =>
  new Promise<void>((resolve) => {
    const stop = system.powersync?.registerListener({
      statusChanged: ({ lastSyncedAt, dataFlowStatus }) => {
        // Without the check of `lastSyncedAt`, an idle status from before the first sync would
        // pass for a finished one.
        if (!lastSyncedAt || dataFlowStatus.downloading || dataFlowStatus.uploading) return;
        stop?.();
        resolve();
      },
    });
  });

const sync = async () => {
  // A first download may still be unfinished: it can go on during this run.
  const result = await waitForReadySystem({ requireFirstSync: false });
  if (result.status === 'not-ready') {
    logger.log(`Skipping background sync — system not ready (${result.reason}).`);
    // A plain return, so `run` still reports success after a skipped sync.
    return;
  }
  logger.log(`Starting background task at ${new Date().toISOString()}`);
  if (result.system.powersync?.connected) {
    logger.log('PowerSync already connected');
    return;
  }
  logger.log('Waiting for first sync to complete');
  await whenSynced(result.system);
  logger.log('Download complete');
};

/** Uploads the last local changes and downloads those of others while the application is in the background. */
export const syncTaskDefinition: BackgroundTaskDefinition = {
  name: 'background-sync-task',
  minimumIntervalInMinutes: backgroundTaskIntervalMinutes,
  run: async () => {
    logger.log('run() entered');
    await showSyncNotification().catch((error) => logger.warn('Notification failed (non-fatal):', error));
    try {
      await sync();
      logger.log('Finished');
      return true;
    } catch (error) {
      logger.error('Failed to execute the background task:', error);
      return false;
    } finally {
      await clearSyncNotification();
    }
  },
};
