import type { DBAdapter } from '@powersync/common';

/** What the engine keeps of its connections behind the adapter. */
type Pool = { state: Promise<{ writer: DBAdapter }> };

/** Longer limits are those of the engine's own transactions, which keep their place in the page's queue. */
const BRIEF_MS = 1000;

/**
 * Makes brief time limits hold for the whole wait. The engine heeds them only in the page's own queue for the writer,
 * not in the worker, where the sync has its turns: who had long given up would still get a turn there, and a save
 * behind it would wait for one more step of the sync.
 */
export const leaveInTime = (database: DBAdapter) => {
  const writeLock = database.writeLock.bind(database);
  database.writeLock = async (work, options) => {
    if (!options?.timeoutMs || options.timeoutMs > BRIEF_MS) return writeLock(work, options);
    const { writer } = await (database as unknown as Pool).state;
    return writer.writeLock(work, options);
  };
};
