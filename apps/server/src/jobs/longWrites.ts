import { closeSync, fdatasync, openSync } from 'node:fs';
import { promisify } from 'node:util';
import { Worker } from 'node:worker_threads';
import { reportFailure } from '../http/reportFailure.ts';
import { perStore } from '../store/perStore.ts';

const toDisk = promisify(fdatasync);

const CHECKPOINT_EVERY_MS = 1000;
/** The most pages (of 4 kB) in the write-ahead log. It begins anew only when all of it is in the database. */
const MOST_PAGES = 50_000;
/** After so many steps, long work waits for the disk: somebody who saves something has to wait for these, too. */
const STEPS_AHEAD_OF_DISK = 3;
/** What better-sqlite3 begins with. */
const USUAL = { pages: 1000, cacheKib: 16_000 } as const;
/** A large cache, since random ids touch pages everywhere in a large table. */
const CACHE_KIB = 100_000;

type Helper = {
  worker: Worker;
  /** The file descriptor of the write-ahead log. */
  log: number;
};

/**
 * Takes from long work what would hold up everybody else: other threads wait for the disk, and move the database's log
 * into the database. A power cut may undo the last steps, which are then done again.
 */
export const longWritesOf = perStore(({ sqlite, transaction, aheadOfDisk }) => {
  let writers = 0;
  let helper: Helper | undefined;
  let checkpoint: Promise<void> | undefined;
  let checkpointAt = 0;
  let pagesInLog = 0;
  let syncing: Promise<void> | undefined;
  let stepsAhead = 0;

  const start = () => {
    const worker = new Worker(new URL('./checkpointWorker.mjs', import.meta.url), {
      workerData: sqlite.name,
      // The worker is plain JavaScript, and starts faster without this thread's loader for TypeScript.
      execArgv: [],
    });
    helper = { worker, log: openSync(`${sqlite.name}-wal`, 'r+') };
    worker.on('error', (error) => {
      reportFailure('Moving the log into the database', error);
      stop();
    });
    sqlite.pragma('wal_autocheckpoint = 0');
    sqlite.pragma(`cache_size = -${CACHE_KIB}`);
  };

  const stop = () => {
    if (!helper) return;
    const { worker, log } = helper;
    helper = undefined;
    void worker.terminate();
    void Promise.resolve(syncing).then(() => closeSync(log));
    if (!sqlite.open) return;
    sqlite.pragma(`wal_autocheckpoint = ${USUAL.pages}`);
    sqlite.pragma(`cache_size = -${USUAL.cacheKib}`);
  };

  /** Has the worker move the log into the database. Also resolves when the worker ends. */
  const moveLog = ({ worker }: Helper): Promise<void> => {
    checkpoint ??= new Promise<void>((resolve) => {
      // The worker's answer is the log's length. Should it end instead, this is its exit code: next to no pages.
      const end = (answer: unknown) => {
        worker.off('message', end).off('exit', end);
        pagesInLog = Number(answer);
        checkpointAt = performance.now();
        checkpoint = undefined;
        resolve();
      };
      worker.on('message', end).on('exit', end);
      worker.postMessage('');
    });
    return checkpoint;
  };

  /**
   * Long work waits for this and adds nothing to the log meanwhile. What others have saved since then is moved by this
   * thread, as nobody can write meanwhile: with a page left over, the log would not begin anew, but grow by gigabytes.
   */
  const moveWholeLog = async () => {
    await checkpoint;
    if (helper) await moveLog(helper);
    if (sqlite.open) sqlite.pragma('wal_checkpoint(PASSIVE)');
    pagesInLog = 0;
  };

  const sync = async ({ log }: Helper) => {
    // Tests switch syncing off.
    if (sqlite.pragma('synchronous', { simple: true }) === 0) return;
    // A failing disk shows at the next commit.
    syncing ??= toDisk(log)
      .catch(() => undefined)
      .finally(() => {
        syncing = undefined;
      });
    await syncing;
  };

  return {
    /** Returns what ends it. */
    begin: (): (() => Promise<void>) => {
      writers += 1;
      if (writers === 1) start();
      return async () => {
        // Else the next person who saves something would have to wait until all that is left is moved.
        if (writers === 1) await moveWholeLog();
        writers -= 1;
        if (writers === 0) stop();
      };
    },
    transaction: <T>(work: () => T): T => aheadOfDisk(() => transaction(work)),
    /** Waits when other threads have fallen behind. */
    keepUp: async (): Promise<void> => {
      if (!helper) return;
      const synced = sync(helper);
      stepsAhead += 1;
      if (stepsAhead > STEPS_AHEAD_OF_DISK) {
        await synced;
        stepsAhead = 0;
      }
      if (pagesInLog > MOST_PAGES) await moveWholeLog();
      else if (helper && performance.now() - checkpointAt > CHECKPOINT_EVERY_MS) void moveLog(helper);
    },
  };
});
