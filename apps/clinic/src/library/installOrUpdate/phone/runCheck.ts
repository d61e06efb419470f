import { makeMutex } from '@quorvelane/domain/makeMutex';
import type { Bundle } from '#/device/updates';
import { isApkSelfUpdatesEnabled$, resolveApkSelfUpdatesEnabled } from '#/library/flags/featureFlags';
import { createLogger } from '#/library/logging/createLogger';
import { isWorkingOffline$ } from '#/library/session/offline';
import { authenticatedAppReady$ } from '#/library/startup/authenticatedAppReady';
import { decideUpdate } from '../decideUpdate';
import { refreshUpdatePolicy } from '../updatePolicy';
import { type CheckFlags, installableResult, isUpdateBusy, type UpdateResult, updateState$ } from '../updateState';
import { downloadApk } from './apkDownload';
import type { ApkRelease } from './apkSource';
import { bundles, reconcileNativeChannel, resolveChannel } from './channels';
import { findCandidates } from './findCandidates';
import { applyForcedRollback, isRollbackInVain } from './forcedRollback';
import { fetchBundle, forgetStagedBundle, getStagedBundleId, holdBundle } from './pendingBundle';

/*
 * Phones are updated in three ways: by Google's store, by a package of our own where the application came from no
 * store, and by bundles of script code everywhere. A check asks all sources, takes at most one offer, and downloads it
 * ahead; only a press applies it. The exception is a rollback, which is applied by itself, once nobody is typing.
 */

const scope = 'checkForUpdates';
const logger = createLogger(scope);

type Urgency = Pick<UpdateResult, 'level' | 'missing' | 'shouldForceUpdate'>;

let lastCheckAt = 0;

/** When the last check began. */
export const getLastCheckAt = (): number => lastCheckAt;

const offerRelease = async (release: ApkRelease, urgency: Urgency, flags: CheckFlags) => {
  const { version, versionCode, downloadUrl, sha256, sizeBytes, releaseNotesUrl, abi } = release;
  const apk = { versionCode, downloadUrl, sha256, sizeBytes, releaseNotesUrl, abi };
  if (resolveApkSelfUpdatesEnabled(isApkSelfUpdatesEnabled$.peek())) {
    const showProgress = (progress: number) => updateState$.set({ state: 'in_progress', progress });
    showProgress(0);
    // A release that couldn't be downloaded is offered all the same: the press downloads it again.
    await downloadApk(release, showProgress).catch((error) => logger.error('Background APK download failed', error));
  }
  const result: UpdateResult = {
    type: 'apk',
    status: 'UPDATE',
    ...urgency,
    message: version,
    humanReadableVersion: version,
    apk,
  };
  updateState$.set({ state: 'done', result, ...flags });
};

const offerBundle = async (bundle: Bundle, urgency: Urgency, flags: CheckFlags) => {
  const download = holdBundle(bundle);
  const { id, status, message } = bundle;
  const isHere =
    id === getStagedBundleId() ||
    (await fetchBundle(download, {
      scope,
      threw: 'Background bundle download threw',
      refused: 'Background bundle download returned false',
    }));
  if (isHere) updateState$.set({ state: 'done', result: { type: 'ota', id, status, message, ...urgency }, ...flags });
};

const runCheck = async (background: boolean) => {
  await reconcileNativeChannel();
  const channel = resolveChannel();
  const nativeChannel = bundles.channel();
  logger.log('OTA channel state', { channel, nativeChannel, isSwitched: bundles.isChannelSwitched() });
  if (!background || !installableResult(updateState$.peek())) {
    updateState$.set({ state: 'check_for_updates_in_progress', progress: null });
  }

  const { candidates, failedSources, ...offers } = await findCandidates(channel, getStagedBundleId());
  if (offers.rollback?.shouldForceUpdate && !isRollbackInVain(offers.rollback)) {
    return applyForcedRollback(offers.rollback);
  }

  const { policy, fresh } = await refreshUpdatePolicy(channel);
  const decision = decideUpdate(candidates, policy, { online: !isWorkingOffline$.peek() });
  const { candidate, level = 'optional', missing = [] } = decision ?? {};
  logger.log('update decision', {
    candidates: candidates.map(({ type }) => type),
    pick: candidate?.type ?? null,
    level: decision?.level ?? null,
    missing,
  });
  if (failedSources.length > 0) logger.warn('update sources failed to answer', failedSources);
  const flags: CheckFlags = {
    ...(failedSources.length > 0 && { incomplete: true }),
    policyFresh: fresh,
    policyRequired: policy?.level === 'required',
  };

  if (candidate?.type !== 'ota' || candidate.bundleId !== getStagedBundleId()) forgetStagedBundle();
  const urgency: Urgency = { level, missing, shouldForceUpdate: level === 'required' };
  const { release, storeVersion } = offers;
  const bundle = candidate?.type === 'ota' ? offers.bundle : !candidate && offers.rollback;
  if (candidate?.type === 'apk' && release) return offerRelease(release, urgency, flags);
  if (bundle) return offerBundle(bundle, urgency, flags);
  updateState$.set(
    candidate
      ? { state: 'done', result: { type: 'native', status: 'UPDATE', ...urgency, message: storeVersion }, ...flags }
      : { state: 'check_for_updates_done', result: null, ...flags },
  );
};

const inTurn = makeMutex();

/**
 * Never fails: the outcome stands in `updateState$`. One check follows another, so that an older one can't publish what
 * a newer one has just replaced.
 */
export const checkForUpdates = async ({ background = false }: { background?: boolean } = {}): Promise<void> => {
  logger.log('started checking for updates');
  if (!authenticatedAppReady$.peek()) return;
  lastCheckAt = Date.now();
  await inTurn(() => runCheck(background)).catch((error) => {
    logger.error('The check for updates failed', error);
    // While a check seems to be under way, users can't start another.
    if (isUpdateBusy(updateState$.peek())) updateState$.set({ state: 'check_for_updates_error', error });
  });
};
