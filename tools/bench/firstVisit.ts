/*
 * Opens a browser on an empty folder behind a slowed line and times how long the sign-in form
 * takes to appear. The clock covers the navigation and all that has to load until the password
 * field is visible.
 */
import { join } from 'node:path';
import { openBrowser } from './openBrowser.ts';
import type { Line } from './printTable.ts';
import { openSlowLine } from './slowLine.ts';

const PATIENCE_MS = 300_000;

/** Times the sign-in form on an empty device, over a line of 512 kbit/s. */
export const measureFirstVisit = async (url: string, folder: string): Promise<Line> => {
  const line = await openSlowLine(url, { bytesPerSecond: 64_000, delayMs: 50 });
  const context = await openBrowser(join(folder, 'first-visit'), line.url, PATIENCE_MS);
  try {
    const page = context.pages()[0] ?? (await context.newPage());
    const startedAt = performance.now();
    // `commit` returns as soon as the navigation has begun to receive its answer, so the wait for
    // the field decides the result, not the page's load event.
    await page.goto('/auth/sign-in', { waitUntil: 'commit' });
    await page.getByTestId('password-input').waitFor();
    const value = (performance.now() - startedAt) / 1000;
    return { name: 'the sign-in form of a new device, over 512 kbit/s', unit: 's', limit: 15, value };
  } finally {
    await context.close();
    line.close();
  }
};
