/*
 * Applies the update that `updateState$` offers, through the store, a bundle or a package.
 * `applyUpdate` reads the offer once and passes it on, because progress and failure overwrite that
 * same state. A bundle or package is first brought to the device, then waits for unsaved input,
 * and only then leads to the restart or the installer. A package that can't be installed this way
 * ends at the download page, while a store that opens nothing ends in an error for the user.
 */
import { updates } from '#/device/updates';
import { isApkSelfUpdatesEnabled$, resolveApkSelfUpdatesEnabled } from '#/library/flags/featureFlags';
import { createLogger } from '#/library/logging/createLogger';
import { isInputGivenUp, whenInputIsSafe } from '#/library/unsavedInput';
import { UserFacingError } from '#/utils/UserFacingError';
import { installableResult, type UpdateResult, updateState$ } from '../updateState';
import { downloadApk } from './apkDownload';
import { openApkDownloadPage } from './openApkDownloadPage';
import { fetchBundle, getPendingUpdateFn, isOtaBundleReady } from './pendingBundle';
import { restartApplication } from './restartApplication';

const scope = 'applyUpdate';
const logger = createLogger(scope);

/**
 * Opens the store's own update screen. The immediate kind, which covers the application, is tried first: the flexible
 * kind restarts it minutes later, whatever is being typed by then.
 */
const applyFromStore = async () => {
  try {
    if ((await updates.store.start(true)) || (await updates.store.start())) return;
    logger.warn('The store has not opened the update');
  } catch (error) {
    logger.error('The store could not open the update', error);
  }
  // Stands after the `catch`, so that a store that refuses both kinds and one that throws end in
  // the same message.
  throw new UserFacingError('تعذّر بدء التحديث. يمكن تنزيله من صفحة التطبيق في Google Play.');
};

/** Waits until nothing unsaved is open. Whoever started the update agreed to lose only what was typed by then. */
const waitForInput = async (result: UpdateResult) => {
  // Takes the progress off the screen and keeps the offer open to another press while this one
  // waits.
  updateState$.set({ state: 'done', result });
  if (!isInputGivenUp()) await whenInputIsSafe();
};

const applyBundle = async (result: UpdateResult) => {
  if (!isOtaBundleReady()) {
    const download = getPendingUpdateFn();
    if (!download) return;
    const isHere = await fetchBundle(download, {
      scope,
      threw: 'Failed to download update bundle',
      refused: 'Bundle download returned false — not reloading',
    });
    // `fetchBundle` has already published the failure, so nothing is left to tell.
    if (!isHere) return;
  }
  await waitForInput(result);
  await restartApplication();
};

const applyRelease = async (result: UpdateResult) => {
  const { apk, humanReadableVersion, message } = result;
  if (!resolveApkSelfUpdatesEnabled(isApkSelfUpdatesEnabled$.peek())) return openApkDownloadPage();
  if (!apk) {
    logger.error('APK update result is missing the `apk` payload');
    return openApkDownloadPage();
  }
  // Names the step that is under way, since one `catch` serves both the download and the
  // installer.
  let failure = 'Failed to download APK update; opening the download page';
  try {
    const file = await downloadApk({ ...apk, version: humanReadableVersion ?? message ?? '' }, (progress) =>
      updateState$.set({ state: 'in_progress', progress }),
    );
    await waitForInput(result);
    failure = 'Failed to launch the APK installer; opening the download page';
    await updates.packages.install(file);
  } catch (error) {
    logger.error(failure, error);
    updateState$.set({ state: 'done', result });
    await openApkDownloadPage();
  }
};

export const applyUpdate = async (): Promise<void> => {
  const result = installableResult(updateState$.peek());
  if (result?.type === 'native') await applyFromStore();
  else if (result?.type === 'ota') await applyBundle(result);
  else if (result?.type === 'apk') await applyRelease(result);
};
