import { DAY_MS } from '@quorvelane/domain/durations';
import type { Bundle } from '#/device/updates';
import { createLogger } from '#/library/logging/createLogger';
import { persistedDevice$ } from '#/library/storage/persisted';
import { whenInputIsSafe } from '#/library/unsavedInput';
import { updateState$ } from '../updateState';
import { fetchBundle, getStagedBundleId, holdBundle } from './pendingBundle';
import { restartApplication } from './restartApplication';

const RETRY_AFTER_MS = DAY_MS;

const scope = 'checkForUpdates';
const logger = createLogger(scope);

const lastRollback$ = persistedDevice$<{ id: string; at: number } | null>('lastForcedRollback', null);

/** Whether this rollback was applied within a day, without effect: repeated, it would cause endless restarts. */
export const isRollbackInVain = ({ id }: Bundle): boolean => {
  const last = lastRollback$.peek();
  return last?.id === id && Date.now() - last.at < RETRY_AFTER_MS;
};

/** Downloads the earlier bundle, and restarts with it once nothing unsaved is open. The next start runs it anyway. */
export const applyForcedRollback = async (rollback: Bundle): Promise<void> => {
  const download = holdBundle(rollback);
  const isHere =
    rollback.id === getStagedBundleId() ||
    (await fetchBundle(download, {
      scope,
      threw: 'Forced rollback download threw',
      refused: 'Forced rollback download returned false',
      error: 'Force update bundle download failed',
    }));
  if (!isHere) return;
  updateState$.set({ state: 'idle' });
  void whenInputIsSafe()
    .then(() => {
      lastRollback$.set({ id: rollback.id, at: Date.now() });
      return restartApplication();
    })
    .catch((error) => logger.error('The application could not be restarted', error));
};
