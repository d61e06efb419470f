import { spawn } from 'node:child_process';
import { cpus } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { JSHandle } from 'playwright-core';
import type { RunningServer } from '../../apps/server/src/startServer.ts';
import { signInOn } from '../../e2e/support/clinic.ts';
import { type DataSystem, dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { openBrowser } from './openBrowser.ts';
import type { Line } from './printTable.ts';
import { PATIENCE_MS } from './timeUntil.ts';

/** Measures how long saves wait for the download. It only takes their lock: a saved row would change its order. */
export const watchSaves = (system: JSHandle<DataSystem>) => {
  let isOver = false;
  const watch = async () => {
    let longest = 0;
    while (!isOver) {
      const wait = await system.evaluate(async ({ powersync }) => {
        const startedAt = performance.now();
        await powersync.writeLock(async () => {});
        return performance.now() - startedAt;
      });
      longest = Math.max(longest, wait / 1000);
      await pause(1000);
    }
    return longest;
  };
  const longest = watch();
  return () => {
    isOver = true;
    return longest;
  };
};

/** Programs that take all they get, for each processor. They also end when the bench is killed. */
const RIVALS = 4;
const RIVAL = 'const { ppid } = process; while (process.ppid === ppid);';
const WATCHED_MS = 60_000;

/** Watches them during another first download, on a computer that has more to do than it can. */
export const measureSavesOnBusyComputer = async (server: RunningServer, folder: string): Promise<Line> => {
  const context = await openBrowser(join(folder, 'busy'), server.url, PATIENCE_MS);
  const rivals: ReturnType<typeof spawn>[] = [];
  try {
    const page = await context.newPage();
    await signInOn(page, 'owner');
    const system = await dataSystemOf(page);
    for (let count = 0; count < RIVALS * cpus().length; count++) {
      rivals.push(spawn(process.execPath, ['-e', RIVAL], { stdio: 'ignore' }));
    }
    const endSaves = watchSaves(system);
    await pause(WATCHED_MS);
    return {
      name: 'longest wait of a save during a first download, on a busy computer',
      unit: 's',
      limit: 1,
      value: await endSaves(),
    };
  } finally {
    for (const rival of rivals) rival.kill('SIGKILL');
    await context.close();
  }
};
