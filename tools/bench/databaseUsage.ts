/*
 * Starts the measuring of all table sizes in the page and, while that runs, keeps sending a small
 * query to the same database. The first result is how long the sizes took, the second the slowest
 * answer to a small query.
 */
import type { JSHandle } from 'playwright-core';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import type { Line } from './printTable.ts';

/** Times the sizes of all tables on the device, and how long other queries have to wait for them. */
export const measureDatabaseUsage = async (system: JSHandle<DataSystem>): Promise<Line[]> => {
  const { whole, longestWait } = await system.evaluate(async ({ powersync, getDatabaseUsage }) => {
    const startedAt = performance.now();
    let whole = 0;
    const measured = getDatabaseUsage().then(() => {
      whole = (performance.now() - startedAt) / 1000;
    });
    let longestWait = 0;
    // `whole` stays 0 until the sizes are there, so it serves as both the result and the signal to
    // stop.
    while (!whole) {
      const askedAt = performance.now();
      await powersync.getAll('select id from chairs limit 5');
      longestWait = Math.max(longestWait, performance.now() - askedAt);
      // Leaves a gap between the small queries, so that they don't keep the database busy without
      // a break.
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
    await measured;
    return { whole, longestWait };
  });
  return [
    { name: 'the room that each table takes', unit: 's', value: whole },
    { name: 'longest wait of a small query meanwhile', unit: 'ms', limit: 100, value: longestWait },
  ];
};
