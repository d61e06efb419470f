import { identity } from '#/device/identity';
import { type Bundle, updates } from '#/device/updates';
import { createLogger } from '#/library/logging/createLogger';
import { settleWithin } from '#/utils/settleWithin';
import type { UpdateCandidate } from '../decideUpdate';
import { updateSource$ } from '../updateSource';
import { type ApkRelease, checkApkSource, installedVersionCode } from './apkSource';
import { bundles } from './channels';
import { syncOtaCohort } from './syncOtaCohort';

const logger = createLogger('checkForUpdates');

/** Google's service on the phone sometimes never answers; the other sources have limits of their own. */
const STORE_LIMIT_MS = 20_000;

/** The updates that all sources offer. */
export type Offers = {
  candidates: UpdateCandidate[];
  failedSources: ('store' | 'apk' | 'ota')[];
  storeVersion?: string;
  release?: ApkRelease;
  bundle?: Bundle;
  /** An earlier bundle to return to; never the one that was built into the application. */
  rollback?: Bundle;
};

/** Google forbids applications of its store to install packages: only others may ask our own feed. */
export const resolveActiveSources = (): { play: boolean; apk: boolean } => {
  const isStandalone = identity.variant === 'android-standalone';
  const isFromPlay = identity.variant === 'android-play';
  const isPlayChosen = updateSource$.peek() === 'play';
  return { play: isFromPlay || (isStandalone && isPlayChosen), apk: isStandalone && !isPlayChosen };
};

const askStore = async (offers: Offers) => {
  try {
    const { updateAvailable, storeVersion, serverUpdateType } = await settleWithin(
      updates.store.check(),
      STORE_LIMIT_MS,
      () => new Error('The store did not answer'),
    );
    if (!updateAvailable) return;
    offers.storeVersion = storeVersion;
    const versionCode = Number.parseInt(storeVersion ?? '', 10) || undefined;
    offers.candidates.push({ type: 'play', forced: serverUpdateType === 'IMMEDIATE', versionCode });
  } catch (error) {
    logger.error('Play update check threw', error);
    offers.failedSources.push('store');
  }
};

const askFeed = async (offers: Offers) => {
  const release = await checkApkSource(installedVersionCode(), { onFailure: () => offers.failedSources.push('apk') });
  if (!release) return;
  offers.release = release;
  const { mandatory, versionCode, version } = release;
  offers.candidates.push({ type: 'apk', forced: mandatory, versionCode, version });
};

const askForBundle = async (offers: Offers, channel: string, stagedId: string | null) => {
  await syncOtaCohort();
  let hasFailed = false;
  const fail = (message: string, error: unknown) => {
    logger.error(message, error);
    hasFailed = true;
  };
  const bundle = await bundles
    .check(channel, (error) => fail('HotUpdater error', error))
    .catch((error) => fail('HotUpdater check threw', error));
  if (hasFailed) offers.failedSources.push('ota');
  if (!bundle) return;
  const { id, status, isBuiltIn, shouldForceUpdate } = bundle;
  if (status !== 'ROLLBACK') {
    offers.bundle = bundle;
    offers.candidates.push({ type: 'ota', forced: shouldForceUpdate, bundleId: id, staged: id === stagedId });
  } else if (!isBuiltIn) {
    offers.rollback = bundle;
  } else {
    const state = { channel, nativeChannel: bundles.channel(), isSwitched: bundles.isChannelSwitched() };
    logger.warn('Ignoring forced rollback to the built-in bundle', state);
  }
};

/** Asks all sources; one that fails doesn't stop the others. `stagedId` is the bundle that was downloaded already. */
export const findCandidates = async (channel: string, stagedId: string | null): Promise<Offers> => {
  const offers: Offers = { candidates: [], failedSources: [] };
  const active = resolveActiveSources();
  await Promise.all([
    active.play && askStore(offers),
    active.apk && askFeed(offers),
    askForBundle(offers, channel, stagedId),
  ]);
  return offers;
};
