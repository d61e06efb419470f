import type { DBAdapter } from '@powersync/common';

/** Shorter than `OTHER_TABS_TIMEOUT_MS`, for which a tab that signs out waits until the others have closed. */
const LONGEST_CLOSE_MS = 2000;

/**
 * Prevents a deadlock: the sync, which all tabs share, writes through the database of one of them. If that is closed in
 * the middle of a transaction, the transaction stays open. The other tabs then can't write, and hold the lock without
 * which this one can't close. So its workers are ended after a while, as if the tab was closed: that undoes what was
 * not committed, and frees all locks.
 */
export const closeInTime = (database: DBAdapter, workers: readonly Pick<Worker, 'terminate'>[]) => {
  const close = database.close.bind(database);
  database.close = async () => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<void>((resolve) => {
      timer = setTimeout(resolve, LONGEST_CLOSE_MS);
    });
    try {
      await Promise.race([close(), timeout]);
    } finally {
      clearTimeout(timer);
      for (const worker of workers) worker.terminate();
    }
  };
};
