/*
 * Drives `followServiceWorker` with messages from an in-memory worker and reads the result from
 * the shared observables. Following starts before each test and stops after it, but the
 * observables outlive both, so a test sees what earlier steps left in them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isOfflineModeAllowed$ } from '#/library/session/offline';
import { explicitSignOut$ } from '#/library/session/state';
import { installState$ } from '../updateState';
import { followServiceWorker } from './followServiceWorker';
import { dismissOfflineReadyNotification, serviceWorkerOfflineCacheState$ } from './offlineCacheState';

/**
 * Hoisted above the imports because `webOta` picks up `navigator.serviceWorker` while its module
 * loads. Defined later, the container would be unknown to that client.
 */
const worker = vi.hoisted(() => {
  const told: string[] = [];
  const container = Object.assign(new EventTarget(), {
    controller: {
      scriptURL: 'https://clinic.test/sw.js?channel=beta',
      postMessage: ({ type }: { type: string }) => void told.push(type),
    },
    getRegistration: async () => undefined,
  });
  Object.defineProperty(navigator, 'serviceWorker', { value: container });
  const say = (type: string, payload: object) =>
    container.dispatchEvent(new MessageEvent('message', { data: { type, payload } }));
  return { told, say };
});

let stop: ReturnType<typeof followServiceWorker>;
const start = () => {
  stop = followServiceWorker();
};

beforeEach(start);
// Removes the handlers, so that a message in the next test isn't handled twice.
afterEach(() => stop?.());

const isToldOffline = () => serviceWorkerOfflineCacheState$.showOfflineReadyNotification.peek();

it('shows the progress of storing the first build, and announces once that the application works offline', async () => {
  worker.say('INSTALL_PROGRESS', { state: 'in_progress', loadedBytes: 25, totalBytes: 100 });
  expect(installState$.peek()).toMatchObject({ state: 'in_progress', progress: 0.25 });
  // "done" makes the follower ask for the version state, and it listens for the reply before `say`
  // returns. The "VERSION_STATE" sent right after is therefore heard.
  const finishStoring = async () => {
    worker.say('INSTALL_PROGRESS', { state: 'done', loadedBytes: 100, totalBytes: 100 });
    worker.say('VERSION_STATE', { buildId: 'first', isOfflineReady: true, isFirst: true });
    await vi.waitFor(() => expect(installState$.peek()).toEqual({ state: 'done' }));
  };
  await finishStoring();
  expect(isToldOffline()).toBe(true);
  dismissOfflineReadyNotification();

  // Progress of a later build must not turn "done" back into a running installation.
  worker.say('INSTALL_PROGRESS', { state: 'in_progress', loadedBytes: 1, totalBytes: 100 });
  expect(installState$.peek()).toEqual({ state: 'done' });
  // Following anew asks for the version again, but the remembered announcement keeps the
  // notification from returning.
  stop?.();
  start();
  await finishStoring();
  expect(isToldOffline()).toBe(false);
});

it("stops keeping the application only at the user's own wish", () => {
  // `splice` empties the list, so each call gives what was sent since the last one. The filter
  // drops the greetings sent at the start.
  const told = () => worker.told.splice(0).filter((type) => type.startsWith('OFFLINE_MODE'));
  expect(told()).toEqual([]);
  isOfflineModeAllowed$.set(false);
  expect(told()).toEqual(['OFFLINE_MODE_DISABLED']);
  // During a sign-out the listener returns before it looks at the value; otherwise the change to
  // false would post "OFFLINE_MODE_DISABLED".
  explicitSignOut$.set(true);
  isOfflineModeAllowed$.set(true);
  isOfflineModeAllowed$.set(false);
  explicitSignOut$.set(false);
  expect(told()).toEqual([]);
});
