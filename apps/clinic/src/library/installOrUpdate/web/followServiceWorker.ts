import { opaqueObject } from '@legendapp/state';
import { identity } from '#/device/identity';
import { isOfflineModeAllowed$ } from '#/library/session/offline';
import { explicitSignOut$ } from '#/library/session/state';
import { persistedDevice$ } from '#/library/storage/persisted';
import { installState$ } from '../updateState';
import { serviceWorkerOfflineCacheState$ as state$ } from './offlineCacheState';
import { sendOtaConfig, webOta } from './webOta';
import { defaultScriptUrl } from './webOtaClient';

/** Whether it was announced on this device that the application works offline. A sign-out doesn't repeat that. */
const wasToldOffline$ = persistedDevice$('offlineReadyTold', false);

const isOurs = ({ scriptURL }: ServiceWorker) => new URL(scriptURL).pathname === defaultScriptUrl();

const readVersion = async () => {
  const version = await webOta.getVersionState();
  if (!version?.isOfflineReady) return;
  installState$.set({ state: 'done' });
  state$.isFirstActivation.set(version.isFirst === true);
  if (!version.isFirst || wasToldOffline$.peek()) return;
  wasToldOffline$.set(true);
  state$.showOfflineReadyNotification.set(true);
};

/** Greets the service worker that has taken control of the page, and reads which build it has stored. */
const meetWorker = () => {
  const worker = navigator.serviceWorker.controller;
  state$.hasExternalServiceWorker.set(worker !== null && !isOurs(worker));
  // The worker keeps the files that this tab's build needs. An older one may not have understood the message.
  webOta.appReady(identity.bundle);
  void sendOtaConfig();
  void readVersion();
};

/** Keeps the service worker's state up to date for the screens; returns the function that stops it. */
export const followServiceWorker = () => {
  const container = globalThis.navigator?.serviceWorker;
  if (!container) return;
  state$.workbox.set(opaqueObject(webOta));
  const stopFollowing = [
    webOta.on('INSTALL_PROGRESS', (progress) => {
      // Storing a later build is no installation: the application works offline already.
      if (!progress || installState$.peek().state === 'done') return;
      const { state, loadedBytes, totalBytes } = progress;
      if (state === 'done') void readVersion();
      else if (state === 'error') installState$.set({ state, error: new Error('The files could not be stored') });
      else {
        const share = totalBytes > 0 ? Math.min(loadedBytes / totalBytes, 1) : 0;
        installState$.set({ state, progress: share, progressDetails: { loadedBytes, totalBytes } });
      }
    }),
    webOta.on('VERSION_ACTIVATED', (build) => state$.isUpdate.set(build?.buildId !== identity.bundle)),
    isOfflineModeAllowed$.onChange(({ value }) => {
      // A sign-out changes this value too, but it removes the worker anyway.
      if (explicitSignOut$.peek()) return;
      if (value) void webOta.enable();
      else webOta.disable();
    }),
  ];
  container.addEventListener('controllerchange', meetWorker);
  meetWorker();
  return () => {
    container.removeEventListener('controllerchange', meetWorker);
    for (const stop of stopFollowing) stop();
  };
};
