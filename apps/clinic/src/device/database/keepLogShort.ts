import type { DBAdapter } from '@powersync/common';
import { pause } from '#/utils/pause';

/** A log of this many pages takes a noticeable part of a second to read. */
const LONG_LOG_PAGES = 250;
const USUAL_LOG_PAGES = 1000;
const QUIET_MS = 1500;
const BETWEEN_WRITES_MS = 500;
/** After this time the first screen is drawn. */
const AFTER_START_MS = 3000;

/**
 * The fast storage keeps recent writes in a write-ahead log, and reads all of it at each opening: after a first
 * download that takes seconds. A write that finds the log too long begins a new one, and the old one is merged into the
 * database (a checkpoint). So once a burst of writes is over, two small writes are made on purpose. Returns what makes
 * them at once.
 */
export const keepLogShort = (database: DBAdapter, isDownloading: () => boolean) => {
  // Reads may go on beside these writes, which change no row.
  const writeLock = database.writeLock.bind(database);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isShortening = false;

  const pages = async () => {
    const [row] = await database.getAll<Record<string, unknown>>('PRAGMA wal_checkpoint(noop)');
    return Number(Object.values(row ?? {})[0] ?? 0);
  };

  const beginNewLog = (write: number) =>
    writeLock(async (tx) => {
      await tx.execute('PRAGMA journal_size_limit = 1');
      await tx.execute(`PRAGMA user_version = ${write}`);
      await tx.execute(`PRAGMA journal_size_limit = ${USUAL_LOG_PAGES}`);
    });

  const shorten = async () => {
    for (let write = 1; write <= 2; write++) {
      if ((await pages()) < LONG_LOG_PAGES) return;
      await beginNewLog(write);
      await pause(BETWEEN_WRITES_MS);
    }
  };

  const shortenIn = (milliseconds: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      // During a download these writes would queue for the write lock, and a save would wait behind them.
      if (isShortening || isDownloading()) return shortenIn(QUIET_MS);
      isShortening = true;
      void shorten()
        // A database that was closed meanwhile needs none of it.
        .catch(() => {})
        .finally(() => {
          isShortening = false;
        });
    }, milliseconds);
  };
  database.registerListener({ tablesUpdated: () => shortenIn(QUIET_MS) });
  // If the application was closed during a download, the log is still long, and would slow down every start until
  // something is written.
  shortenIn(AFTER_START_MS);
  return () => shortenIn(0);
};
