import type { DBAdapter, LockContext } from '@powersync/common';

/** How long more work may join: afterwards the sync or another tab gets the files. */
const OPEN_MS = 150;
/** A screen that has a result often asks its next query at once: the lock is kept for that long. */
const NEXT_QUESTION_MS = 20;

type Job = { run: (tx: LockContext) => Promise<void>; fail: (error: unknown) => void };

/**
 * Batches queries under one lock. Where only one connection at a time can use the files, each request for them waits
 * for a whole step of the sync. So all that a page reads and saves within a moment runs under the same lock, one after
 * the other: a search, for example, needs several queries that depend on each other.
 */
export const shareTurns = (database: DBAdapter) => {
  const writeLock = database.writeLock.bind(database);
  const jobs: Job[] = [];
  let isTaken = false;
  let wake = () => {};

  const nextJob = () =>
    new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, NEXT_QUESTION_MS);
      wake = () => {
        clearTimeout(timer);
        resolve();
      };
    });

  const work = async (tx: LockContext) => {
    const end = performance.now() + OPEN_MS;
    do {
      for (let job = jobs.shift(); job; job = performance.now() < end ? jobs.shift() : undefined) await job.run(tx);
      if (performance.now() < end) await nextJob();
    } while (jobs.length > 0 && performance.now() < end);
  };

  const takeTurns = async () => {
    if (isTaken) return;
    isTaken = true;
    while (jobs.length > 0) {
      await writeLock(work).catch((error) => {
        for (const { fail } of jobs.splice(0)) fail(error);
      });
    }
    isTaken = false;
  };

  const lock = <T>(work: (tx: LockContext) => Promise<T>) =>
    new Promise<T>((resolve, reject) => {
      jobs.push({ run: (tx) => work(tx).then(resolve, reject), fail: reject });
      wake();
      void takeTurns();
    });
  database.readLock = lock;
  database.writeLock = lock;
};
