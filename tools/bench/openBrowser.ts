import { chromium } from 'playwright-core';
import { browserOptions } from '../../e2e/support/clinic.ts';

/** A private window keeps its files in memory, ten times slower: what counts is a browser with a folder of its own. */
export const openBrowser = async (folder: string, baseURL: string, timeout: number) => {
  const context = await chromium.launchPersistentContext(folder, { ...browserOptions, baseURL, locale: 'ar-SY' });
  context.setDefaultTimeout(timeout);
  // What runs this file calls such a helper in every function, also in those that are sent to the page.
  await context.addInitScript('globalThis.__name = (named) => named');
  return context;
};
