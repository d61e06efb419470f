import { type OpaqueObject, observable } from '@legendapp/state';
import { createLogger } from '#/library/logging/createLogger';
import { requestActivation, type WebOtaClient, waitForVersionActivated } from './webOtaClient';

const logger = createLogger('ServiceWorkerOfflineState');

type OfflineCacheState = {
  /** What `ServiceWorkerHandler` talks to the worker with, once it does. */
  workbox: OpaqueObject<WebOtaClient> | null;
  /** No build was kept on this device before. */
  isFirstActivation: boolean;
  /** Another worker than the application's is in charge of the page. */
  hasExternalServiceWorker: boolean;
  /** The files of this tab's build are gone. */
  isTabNoLongerUsable: boolean;
  showOfflineReadyNotification: boolean;
  /** Another build than this tab's was activated. */
  isUpdate: boolean;
};

/** Of this page alone. Written by `ServiceWorkerHandler`. */
export const serviceWorkerOfflineCacheState$ = observable<OfflineCacheState>({
  workbox: null,
  isFirstActivation: false,
  hasExternalServiceWorker: false,
  isTabNoLongerUsable: false,
  showOfflineReadyNotification: false,
  isUpdate: false,
});

export const dismissOfflineReadyNotification = () =>
  serviceWorkerOfflineCacheState$.showOfflineReadyNotification.set(false);

/** Opens the newest version in place of this page. `handle` is closed before. */
export const applyUpdateWithNewTab = async (handle?: { close?: () => Promise<unknown> }): Promise<void> => {
  await handle?.close?.();
  // Before asking: a quick answer would be missed.
  const activated = waitForVersionActivated();
  const result = await requestActivation();
  logger.log('Activation requested', result);
  if (result !== 'no-service-worker' && !(await activated)) {
    logger.warn('No VERSION_ACTIVATED before reload; the served version may be unchanged');
  }
  globalThis.document?.location.reload();
};
