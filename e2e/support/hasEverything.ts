import type { Page } from 'playwright-core';
import { dataSystemOf } from './dataSystemOf.ts';

/** Until then, somebody whose payments are still on their way counts among those who owe. */
export const hasEverything = async (page: Page) => {
  const system = await dataSystemOf(page);
  await page.waitForFunction(({ currentStatus }) => currentStatus.isFirstSyncCompleted, system);
  await page.getByTestId('initial-sync').waitFor({ state: 'detached' });
};
