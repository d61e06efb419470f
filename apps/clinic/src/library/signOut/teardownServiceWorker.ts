import { withTimeout } from './withTimeout';

const STOP_TIMEOUT_MS = 2_000;

/** Stops a worker that is still storing the application's files: it would store them again after they were removed. */
const stop = (worker: ServiceWorker) =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    worker.postMessage('stop', [port2]);
  });

/** Removes the service worker and the files that it stored for use without a network. Phones have neither. */
export const teardownServiceWorker = async () => {
  const workers = globalThis.navigator?.serviceWorker;
  if (!workers) return;
  const registrations = await workers.getRegistrations().catch(() => []);
  const running = registrations.flatMap(({ installing, waiting, active }) =>
    [installing, waiting, active].filter((worker) => worker !== null),
  );
  await Promise.allSettled(running.map((worker) => withTimeout(stop(worker), STOP_TIMEOUT_MS, 'SW stop')));
  const names = (await globalThis.caches?.keys().catch(() => [])) ?? [];
  await Promise.allSettled(names.map((name) => caches.delete(name)));
  // Comes last, since it waits for a worker that is still being installed.
  await Promise.allSettled(registrations.map((registration) => registration.unregister()));
};
