import type { Page } from 'playwright-core';
import { dataSystemOf } from './dataSystemOf.ts';

/** Waits for the first sync. Before that, patients whose payments are still on their way count among those who owe. */
export const waitForFirstSync = async (page: Page) => {
  const system = await dataSystemOf(page);
  await page.waitForFunction(({ currentStatus }) => currentStatus.isFirstSyncCompleted, system);
  await page.getByTestId('initial-sync').waitFor({ state: 'detached' });
};
