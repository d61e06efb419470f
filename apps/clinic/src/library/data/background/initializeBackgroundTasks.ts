import { makeMutex } from '@quorvelane/domain/makeMutex';
import { type AppStateName, appState } from '#/device/appState';
import { type BackgroundTaskDefinition, backgroundTasks } from '#/device/backgroundTasks';
import { clearSyncNotification, presentNotificationsQuietly } from '#/device/syncNotification';
import { createLogger } from '#/library/logging/createLogger';
import { authenticatedAppReadyPromise } from '#/library/startup/authenticatedAppReady';
import { syncTaskDefinition } from './syncTask';

const logger = createLogger('Background Tasks');

/** Has the operating system run the sync and other tasks, but only while the application is in the background. */
export const initializeBackgroundTasks = async (others: readonly BackgroundTaskDefinition[] = []) => {
  if (!backgroundTasks) return;
  const tasks = [syncTaskDefinition, ...others];
  const { define, isRegistered, register, unregister } = backgroundTasks;
  presentNotificationsQuietly();
  for (const task of tasks) define(task);
  await authenticatedAppReadyPromise;

  const manage = async (state: AppStateName) => {
    for (const task of tasks) {
      const isKnown = await isRegistered(task);
      if (state === 'active' && isKnown) {
        await unregister(task);
        // A run that the system has cut short leaves it, and nobody can swipe it away.
        await clearSyncNotification();
      }
      if (state === 'background' && !isKnown) await register(task);
    }
  };
  // Queued: two quick changes of the application's state must not end with the result of the first.
  const inTurn = makeMutex();
  const follow = (state: AppStateName) =>
    inTurn(() => manage(state)).catch((error) => logger.warn('Managing the background tasks failed', error));
  appState.subscribe(follow);
  await follow(appState.current());
};
