import type { Page } from 'playwright-core';

/**
 * Waits until the build that the page shows would open without the server: its files are cached in the background.
 * `waitForFunction` would not do: it takes the promise of an answer for a yes.
 */
export const waitForAppCache = (page: Page) =>
  page.evaluate(async () => {
    await navigator.serviceWorker.ready;
    const shown = document.querySelector('meta[name="quorvelane-build"]')?.getAttribute('content');
    while (!(await (await caches.match('/index.html'))?.text())?.includes(`content="${shown}"`))
      await new Promise((resolve) => setTimeout(resolve, 50));
  });
