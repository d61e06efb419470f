/*
 * Opens the settings from the profile menu several times without reloading the page, and returns
 * the median as a single line. Every run closes what it opened, so that the next one starts from
 * the same state.
 */
import type { Page } from 'playwright-core';
import { medianOf } from './medianOf.ts';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';

const RUNS = 7;
const LIMIT_MS = 150;

/** Times the settings from the press in the profile menu until their first page stands beside their menu. */
export const measureSettings = async (page: Page): Promise<Line> => {
  await page.goto('/patients');
  await page.getByTestId('patients').waitFor();
  await waitForRest(page);
  const times: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    // Opening the menu is not part of the measured time.
    await page.getByTestId('profile-button').click();
    const control = page.getByRole('menuitem', { name: 'الإعدادات' });
    times.push(await measureOpening(page, { control, wanted: '[role=dialog] [aria-current=page]' }));
    await page.keyboard.press('Escape');
    // A dialog still on screen could match the `wanted` selector of the next run before its press
    // had any effect.
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  }
  return { name: 'the settings', unit: 'ms', limit: LIMIT_MS, value: medianOf(times) };
};
