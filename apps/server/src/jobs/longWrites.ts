import { Worker } from 'node:worker_threads';
import { reportFailure } from '../http/reportFailure.ts';
import { perStore } from '../store/perStore.ts';

const CHECKPOINT_EVERY_MS = 1000;
/** Pages of 4 kB in the database's log. It begins anew only when all of it is in the database. */
const MOST_PAGES = 50_000;
const USUAL = { pages: 1000, cacheKib: 16_000 } as const;
/** Random ids touch pages everywhere in a large table. */
const CACHE_KIB = 100_000;

/**
 * Takes from long work what would hold up everybody else: the database's log is moved into the database by another
 * thread, and no step waits for the disk. A power cut may undo the last steps, which are then done again.
 */
export const longWritesOf = perStore(({ sqlite, transaction }) => {
  let writers = 0;
  let worker: Worker | undefined;
  let checkpoint: Promise<void> | undefined;
  let endedAt = 0;
  let pages = 0;

  const stop = () => {
    void worker?.terminate();
    worker = undefined;
    checkpoint = undefined;
    if (!sqlite.open) return;
    sqlite.pragma(`wal_autocheckpoint = ${USUAL.pages}`);
    sqlite.pragma(`cache_size = -${USUAL.cacheKib}`);
  };

  const start = () => {
    worker = new Worker(new URL('./checkpointWorker.mjs', import.meta.url), { workerData: sqlite.name });
    worker.on('error', (error) => {
      reportFailure('Moving the log into the database', error);
      stop();
    });
    sqlite.pragma('wal_autocheckpoint = 0');
    sqlite.pragma(`cache_size = -${CACHE_KIB}`);
  };

  const beginCheckpoint = (by: Worker) =>
    new Promise<void>((resolve) => {
      const end = () => {
        by.off('message', note).off('exit', end);
        endedAt = performance.now();
        checkpoint = undefined;
        resolve();
      };
      const note = (left: number) => {
        pages = left;
        end();
      };
      by.on('message', note).on('exit', end);
      by.postMessage('');
    });

  return {
    /** Returns what ends it. */
    begin: (): (() => void) => {
      writers += 1;
      if (writers === 1) start();
      return () => {
        writers -= 1;
        if (writers === 0) stop();
      };
    },
    transaction: (work: () => void): void => {
      const usual = sqlite.pragma('synchronous', { simple: true });
      sqlite.pragma('synchronous = NORMAL');
      try {
        transaction(work);
      } finally {
        sqlite.pragma(`synchronous = ${usual}`);
      }
    },
    /** Waits only when the log has grown too long. */
    keepUp: async (): Promise<void> => {
      if (worker && !checkpoint && performance.now() - endedAt > CHECKPOINT_EVERY_MS) {
        checkpoint = beginCheckpoint(worker);
      }
      if (pages <= MOST_PAGES) return;
      await checkpoint;
      if (worker) await beginCheckpoint(worker);
      pages = 0;
    },
  };
});
