import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { medianOf } from './medianOf.ts';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';

const RUNS = 5;
/** A cheap laptop is slower by this factor. Browsers throttle only the page, not the worker of its database. */
const SLOWDOWN = 4;

/** Times the page of a patient from the tap in the list; each is opened for the first time. */
const timePatientPage = async (page: Page) => {
  const times: number[] = [];
  for (let index = 0; index < RUNS; index++) {
    const control = page.locator('a[data-testid^=patient-row-]').nth(index);
    times.push(await measureOpening(page, { control, wanted: '[data-testid=patient-edit]' }));
  }
  return medianOf(times);
};

const timeReload = async (page: Page) => {
  const times: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    // Waits until the database has tidied itself up, as it does in the first quiet moment.
    await pause(3000);
    const startedAt = performance.now();
    await page.reload();
    // This looks once a frame. A locator looks so seldom that it would add up to half a second.
    await page.waitForFunction(() => document.querySelector('[data-testid^=patient-row-]'));
    times.push((performance.now() - startedAt) / 1000);
  }
  return medianOf(times);
};

/** Times the list of patients from a reload, and a patient from the tap, on this computer and on a slow one. */
export const measureReloads = async (page: Page): Promise<Line[]> => {
  const patientPage = await timePatientPage(page);
  await page.goto('/patients');
  const reload = await timeReload(page);
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const slowReload = await timeReload(page);
  await waitForRest(page);
  const slowPatientPage = await timePatientPage(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  return [
    { name: 'a patient opened', unit: 'ms', value: patientPage },
    { name: 'from reload to the list', unit: 's', limit: 1.2, value: reload },
    { name: 'from reload to the list, on a slow computer', unit: 's', limit: 3, value: slowReload },
    { name: 'a patient opened, on a slow computer', unit: 'ms', limit: 500, value: slowPatientPage },
  ];
};
