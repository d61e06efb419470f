/*
 * Follows a sign-in on an empty device, over a slow line or to the end of the whole download. Both
 * ways start with `openPatients`, whose clock runs from the request for a token. The full download
 * then asks the page about once a second how far the sync is, noting when each stage was first
 * seen complete and timing a page of patients in between. Alongside, a timer samples the browser's
 * memory and a watcher follows the saves.
 */
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { lastStageOf } from '@quorvelane/domain/syncStages';
import type { Page } from 'playwright-core';
import type { RunningServer } from '../../apps/server/src/startServer.ts';
import { signInOn } from '../../e2e/support/clinic.ts';
import { dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { processIdOf } from '../../e2e/support/processIdOf.ts';
import { memoryOf } from './browserMemory.ts';
import { medianOf } from './medianOf.ts';
import { openBrowser } from './openBrowser.ts';
import type { Line } from './printTable.ts';
import { measureInPage, recordListQuery } from './queries.ts';
import { watchSaves } from './saves.ts';
import { openSlowLine } from './slowLine.ts';

/** Signs in on an empty device, and waits until the patients are shown. Returns a clock that has run since the press. */
const openPatients = async (page: Page) => {
  await page.goto('/');
  // Set up before signing in, so that the request can't be missed. The time is taken when the
  // request leaves, which keeps the typing of the form out of the result.
  const isPressed = page.waitForRequest(/\/auth\/v1\/token/).then(() => performance.now());
  await signInOn(page, 'owner');
  const startedAt = await isPressed;
  await page.getByTestId('patients').waitFor();
  return () => (performance.now() - startedAt) / 1000;
};

const SLOW_PATIENCE_MS = 5 * MINUTE_MS;

/** Over 512 kbit/s, as many clinics have it. */
export const measureSlowDownload = async (server: RunningServer, folder: string): Promise<Line> => {
  // 64,000 bytes a second are 512,000 bits a second.
  const line = await openSlowLine(server.url, { bytesPerSecond: 64_000, delayMs: 50 });
  const context = await openBrowser(join(folder, 'slow'), line.url, SLOW_PATIENCE_MS);
  try {
    const secondsSince = await openPatients(await context.newPage());
    return {
      name: 'patients shown after signing in on an empty device, over 512 kbit/s',
      unit: 's',
      limit: 60,
      value: secondsSince(),
    };
  } finally {
    // The browser is closed before the line that it talks through, also when the patients never
    // appear.
    await context.close();
    line.close();
  }
};

/** Signs in on an empty device and follows the download to its end. */
export const measureDownload = async (page: Page): Promise<Line[]> => {
  const processId = await processIdOf(page.context());
  let memory = 0;
  // Keeps the highest of the samples taken every half second; a sample without a value counts as
  // 0. `unref` lets the process end even if the timer was never cleared.
  const watch = setInterval(() => {
    memory = Math.max(memory, memoryOf(processId) ?? 0);
  }, 500).unref();

  const secondsSince = await openPatients(page);
  // Read right away, before the work below adds to the clock.
  const usable = secondsSince();

  const system = await dataSystemOf(page);
  const pageQuery = await recordListQuery(system, 'patient_profiles');
  const times: number[] = [];
  const endSaves = watchSaves(system);
  let allPatients: number | undefined;
  let allButPictures: number | undefined;
  for (;;) {
    // All three answers come from one call, so they describe the same moment.
    const { areAllThere, isUsable, isOver } = await system.evaluate(
      ({ powersync, currentStatus }, stage) => ({
        areAllThere: powersync.currentStatus.statusForPriority(stage)?.hasSynced,
        isUsable: currentStatus.isFirstSyncCompleted,
        isOver: currentStatus.prioritySyncCompletion[4],
      }),
      lastStageOf(1),
    );
    // `??=` keeps the first time at which the stage was seen complete. With a second's pause
    // between rounds, that can be somewhat more than a second late.
    if (areAllThere) allPatients ??= secondsSince();
    if (isUsable) allButPictures ??= secondsSince();
    if (isOver) break;
    times.push(await measureInPage(system, [pageQuery], 1));
    // Not more often: what each query returns takes memory until the browser tidies up.
    await pause(1000);
  }
  clearInterval(watch);
  return [
    { name: 'patients usable after signing in on an empty device', unit: 's', limit: 5, value: usable },
    { name: 'all patients on the device', unit: 's', value: allPatients },
    { name: 'first page of patients while the rest arrives', unit: 'ms', limit: 10, value: medianOf(times) },
    { name: 'longest wait of a save while the rest arrives', unit: 's', limit: 1, value: await endSaves() },
    { name: 'the whole clinic without pictures on the device', unit: 's', value: allButPictures },
    { name: 'the whole clinic on the device', unit: 's', limit: 65, value: secondsSince() },
    { name: 'memory of the whole browser, at most', unit: 'MB', limit: 1000, value: memory || undefined },
  ];
};
