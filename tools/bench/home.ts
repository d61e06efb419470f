import type { Page } from 'playwright-core';
import { medianOf } from './medianOf.ts';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { PRESS_MS, timeUntil } from './timeUntil.ts';

const RUNS = 5;
const LIMIT_MS = 250;

/** One thing that each panel shows, but for today's appointments: on closed days there are none. */
const SHOWN = ['[data-testid^=home-task-]', '[data-testid^=due-payment-]', '[data-testid=dashboard-money] [role=img]'];

/** Times the home page from the press on its tab to its last panel, each time in a newly loaded application. */
export const measureHome = async (page: Page): Promise<Line> => {
  const times: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    await page.goto('/patients');
    await page.getByTestId('patients').waitFor();
    await waitForRest(page);
    const isShown = await page.evaluateHandle(
      (shown) => () =>
        shown.every((selector) => document.querySelector(selector)) &&
        (document.querySelector('[data-testid^=home-appointment-]') !== null ||
          document.body.textContent.includes('لا مواعيد اليوم')),
      SHOWN,
    );
    const press = () => page.getByTestId('tab-dashboard').click({ delay: PRESS_MS });
    times.push(await timeUntil(page, { event: 'click', press, isShown, what: 'Opening the home page' }));
  }
  return { name: 'the home page with all its panels', unit: 'ms', limit: LIMIT_MS, value: medianOf(times) };
};
