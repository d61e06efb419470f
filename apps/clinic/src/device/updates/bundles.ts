/*
 * Adapts the updater library to the application's own `BundleUpdater`, or falls back to one that
 * does nothing where the library is absent. Most calls pass straight through. What a launch
 * brought is worked out by comparing the running bundle's id with the one stored at the launch
 * before.
 */
import type { NotifyAppReadyResult } from '@hot-updater/react-native';
import { openKeyValueStore } from '../keyValue';
import { hotUpdater } from './hotUpdater';
import { noBundles } from './noBundles';
import type { Bundle, BundleUpdater, Launch } from './Updates';

/** The id that stands for the bundle of the installed application. */
const BUILT_IN = '00000000-0000-0000-0000-000000000000';

const LAST_BUNDLE = 'lastBundle';

/** The updater itself tells only whether it had to recover. */
const describeLaunch = (bundleId: string, { status, crashedBundleId }: NotifyAppReadyResult): Launch => {
  const store = openKeyValueStore('device');
  const former = store.getString(LAST_BUNDLE);
  // Stored after the former id was read, and before the recovery returns, so that the next launch
  // compares with the bundle that really ran.
  store.set(LAST_BUNDLE, bundleId);
  if (status === 'RECOVERED') return { status, bundleId, crashedBundleId };
  // With b1 stored and b2 running, an update was applied. Nothing stored, as at the first launch,
  // means unchanged.
  return { status: former && former !== bundleId ? 'UPDATE_APPLIED' : 'UNCHANGED', bundleId };
};

const wrap = (updater: NonNullable<typeof hotUpdater>): BundleUpdater => ({
  start: ({ baseURL, onLaunch, onError }) =>
    updater.init({
      baseURL,
      onError,
      onNotifyAppReady: (result) => onLaunch(describeLaunch(updater.getBundleId(), result)),
    }),
  builtInChannel: updater.getDefaultChannel(),
  channel: updater.getChannel,
  isChannelSwitched: updater.isChannelSwitched,
  resetChannel: async () => {
    // The library answers false where callers expect an error.
    if (!(await updater.resetChannel())) throw new Error('The channel was not reset');
  },
  cohort: updater.getCohort,
  setCohort: updater.setCohort,
  check: async (channel, onError): Promise<Bundle | null> => {
    const found = await updater.checkForUpdate({ updateStrategy: 'fingerprint', channel, onError });
    if (!found) return null;
    const { id, status, shouldForceUpdate, message, updateBundle } = found;
    // A rollback can also lead to an earlier fetched bundle, so the status alone doesn't tell.
    const isBuiltIn = status === 'ROLLBACK' && id === BUILT_IN;
    return { id, status, isBuiltIn, shouldForceUpdate, message, download: updateBundle };
  },
  onProgress: (listener) => updater.addListener('onProgress', ({ progress }) => listener(progress)),
  reload: updater.reload,
});

export const bundles = hotUpdater ? wrap(hotUpdater) : noBundles;
