import type { Page } from 'playwright-core';

/**
 * Waits until the application would open without the server: its files are cached in the background. `waitForFunction`
 * would not do: it takes the promise of an answer for a yes.
 */
export const waitForAppCache = (page: Page) =>
  page.evaluate(async () => {
    await navigator.serviceWorker.ready;
    while (!(await caches.match('/index.html'))) await new Promise((resolve) => setTimeout(resolve, 50));
  });
