import { opaqueObject } from '@legendapp/state';
import { identity } from '#/device/identity';
import { isOfflineModeAllowed$ } from '#/library/session/offline';
import { explicitSignOut$ } from '#/library/session/state';
import { persistedDevice$ } from '#/library/storage/persisted';
import { installState$ } from '../updateState';
import { serviceWorkerOfflineCacheState$ as state$ } from './offlineCacheState';
import { sendOtaConfig, webOta } from './webOta';
import { defaultScriptUrl } from './webOtaClient';

/** Whoever was told once that the application works offline knows it, also after signing out and in again. */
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

/** Reads what the worker that is in charge keeps. */
const meetWorker = () => {
  const worker = navigator.serviceWorker.controller;
  state$.hasExternalServiceWorker.set(worker !== null && !isOurs(worker));
  // The worker before it may not have understood which build's files this tab needs.
  webOta.appReady(identity.bundle);
  void sendOtaConfig();
  void readVersion();
};

/** Returns what ends it. */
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
      // A sign-out forbids it, too, and removes the worker anyway.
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
