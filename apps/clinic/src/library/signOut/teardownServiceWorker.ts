/** Removes what the web build keeps for use without a network. Elsewhere there is nothing to remove. */
export const teardownServiceWorker = async () => {
  const workers = globalThis.navigator?.serviceWorker;
  if (!workers) return;
  const registrations = await workers.getRegistrations().catch(() => []);
  await Promise.allSettled(registrations.map((registration) => registration.unregister()));
  const names = (await globalThis.caches?.keys().catch(() => [])) ?? [];
  await Promise.allSettled(names.map((name) => caches.delete(name)));
};
