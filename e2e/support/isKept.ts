import type { Page } from 'playwright-core';
import { expect } from 'vitest';

/** Waits until the application would open without the server: its files are kept in the background. */
export const isKept = (page: Page) =>
  expect.poll(() => page.evaluate(async () => Boolean(await caches.match('/index.html')))).toBe(true);
