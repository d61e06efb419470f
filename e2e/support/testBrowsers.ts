import type { BrowserContext } from 'playwright-core';

/** Where somebody has signed in within the running test. */
export const testBrowsers = new Set<BrowserContext>();

/** All that are open, also those of a whole file, each with the errors on its clinic's consoles. */
export const openBrowsers = new Map<BrowserContext, readonly string[]>();
