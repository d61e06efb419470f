import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { dataSystemOf } from './dataSystemOf.ts';

/** Until then, somebody whose payments are still on their way counts among those who owe. */
export const hasEverything = async (page: Page) => {
  const system = await dataSystemOf(page);
  const isSynced = () => system.evaluate(({ currentStatus }) => currentStatus.isFirstSyncCompleted);
  await expect.poll(isSynced).toBe(true);
  await page.getByTestId('initial-sync').waitFor({ state: 'detached' });
};
