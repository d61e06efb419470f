import { observable } from '@legendapp/state';
import { appState } from '#/device/appState';
import { type NetworkState, network } from '#/device/network';
import { createLogger } from '../logging/createLogger';

/** For code that needs to know both whether it may read what is stored, and whether the device is offline. */
export { storageReady } from '../storage/persisted';

const logger = createLogger('offline');

export const isOfflineModeForced$ = observable(false);
export const isOfflineModeAllowed$ = observable(true);
/** Whether this device has the clinic's data without a network, too: it keeps them wherever it may. */
export const isOfflineAndInitiallySynced$ = observable<boolean>(() => isOfflineModeAllowed$.get());

const networkState$ = observable<NetworkState | null>(null);

const readNetworkState = async () => {
  try {
    networkState$.set(await network.read());
  } catch (error) {
    logger.warn('The network state cannot be read', error);
  }
};

void readNetworkState();
network.subscribe((state) => networkState$.set(state));
// While in the background, a phone does not report every change.
appState.subscribe((state) => {
  if (state === 'active') void readNetworkState();
});

/** Counts as online until the device says otherwise. */
export const isTrulyOffline$ = observable<boolean>(
  () => isOfflineModeForced$.get() || networkState$.get()?.isReachable === false,
);

export const isWorkingOffline$ = observable<boolean>(() => isOfflineModeAllowed$.get() && isTrulyOffline$.get());
