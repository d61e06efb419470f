import type { Page } from 'playwright-core';
import type { Line } from './printTable.ts';

const LIMIT_MS = 100;
const PATIENCE_MS = 300_000;

/** Tells for how long the page stands still at most while all of the clinic's money is written to an Excel file. */
export const measureExport = async (page: Page): Promise<Line> => {
  await page.goto('/transactions');
  await page.getByTestId('export-button').click();
  const seen = await page.evaluateHandle(() => {
    const seen = { longest: 0 };
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) seen.longest = Math.max(seen.longest, duration);
    }).observe({ type: 'longtask' });
    return seen;
  });
  const file = page.waitForEvent('download', { timeout: PATIENCE_MS });
  await page.getByTestId('export-xlsx').click();
  await (await file).path();
  const value = await seen.evaluate(({ longest }) => longest);
  return { name: 'longest freeze while all money is exported', unit: 'ms', limit: LIMIT_MS, value };
};
