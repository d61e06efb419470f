import { type OpaqueObject, observable } from '@legendapp/state';
import { createLogger } from '#/library/logging/createLogger';
import { requestActivation, type WebOtaClient, waitForVersionActivated } from './webOtaClient';

const logger = createLogger('ServiceWorkerOfflineState');

type OfflineCacheState = {
  /** The client of the service worker; null until `ServiceWorkerHandler` runs. */
  workbox: OpaqueObject<WebOtaClient> | null;
  /** Whether no build was stored on this device before. */
  isFirstActivation: boolean;
  /** Whether another service worker than the application's controls the page. */
  hasExternalServiceWorker: boolean;
  /** Whether the files of this tab's build are gone. */
  isTabNoLongerUsable: boolean;
  showOfflineReadyNotification: boolean;
  /** Whether another build than this tab's was activated. */
  isUpdate: boolean;
};

/** What this page knows of its service worker. `ServiceWorkerHandler` writes it. */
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
  // Listens before the request is sent: otherwise it could miss a quick answer.
  const activated = waitForVersionActivated();
  const result = await requestActivation();
  logger.log('Activation requested', result);
  if (result !== 'no-service-worker' && !(await activated)) {
    logger.warn('No VERSION_ACTIVATED before reload; the served version may be unchanged');
  }
  globalThis.document?.location.reload();
};
