import type { Page } from 'playwright-core';

/** Waits until the application would open without the server: its files are kept in the background. */
export const isKept = (page: Page) => page.waitForFunction(async () => Boolean(await caches.match('/index.html')));
