import { appState } from '#/device/appState';
import { createLogger } from '#/library/logging/createLogger';
import { authenticatedAppReady$ } from '#/library/startup/authenticatedAppReady';
import { whenInputIsSafe } from '#/library/unsavedInput';
import { RECHECK_INTERVAL_MS } from '../updatePolicy';
import { updateSource$ } from '../updateSource';
import { isUpdateBusy, updateState$ } from '../updateState';
import { sweepApkCache } from './apkDownload';
import { bundles, channel$, PRODUCTION_CHANNEL, runningChannel } from './channels';
import { restartApplication } from './restartApplication';
import { checkForUpdates, getLastCheckAt } from './runCheck';

const logger = createLogger('checkForUpdates');

/** Returns to the built-in channel: only from there can the updater switch to another. */
const leaveChannel = async () => {
  await whenInputIsSafe();
  await bundles.resetChannel();
  await restartApplication();
};

/** Checks for updates when the application opens or is returned to, and when a tester chooses another source. */
export const startUpdateChecks = (): void => {
  let channel = channel$.peek();

  const begin = async () => {
    // A chosen channel that had nothing to offer never took effect. `channel` is set first, so that correcting the
    // choice doesn't count as a new one.
    channel = runningChannel();
    channel$.set(channel);
    await sweepApkCache().catch((error) => logger.warn('APK cache sweep failed', error));
    await checkForUpdates();
  };
  if (authenticatedAppReady$.peek()) void begin();
  authenticatedAppReady$.onChange(({ value }) => {
    if (value) void begin();
  });

  appState.subscribe((state) => {
    const isDue = Date.now() - getLastCheckAt() >= RECHECK_INTERVAL_MS;
    if (state === 'active' && authenticatedAppReady$.peek() && isDue && !isUpdateBusy(updateState$.peek())) {
      void checkForUpdates({ background: true });
    }
  });

  channel$.onChange(({ value }) => {
    if (value === channel) return;
    const former = channel || PRODUCTION_CHANNEL;
    channel = value;
    if (!authenticatedAppReady$.peek()) return;
    if (former === PRODUCTION_CHANNEL) void checkForUpdates();
    else leaveChannel().catch((error) => logger.error('The channel could not be left', error));
  });

  updateSource$.onChange(() => {
    if (authenticatedAppReady$.peek()) void checkForUpdates();
  });
};
