import type { BrowserContext } from 'playwright-core';

/** Where somebody has signed in within the running test. */
export const testBrowsers = new Set<BrowserContext>();
