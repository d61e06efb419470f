import type { DBAdapter } from '@powersync/common';

/** From this length on, the next write begins a new log, and the old one is brought into the database. */
const LOG_PAGES = 16;
const QUIET_MS = 500;

/**
 * The fast storage keeps recent writes in a log that each opening reads whole: after a first download, some
 * seconds' worth. The log is changed only by a write that finds it long, so once a burst of writes is over, two
 * small ones see to it.
 */
export const keepLogShort = (database: DBAdapter) => {
  let timer: ReturnType<typeof setTimeout> | undefined;

  const pages = async () => {
    const [row] = await database.getAll<Record<string, unknown>>('PRAGMA wal_checkpoint(noop)');
    return Number(Object.values(row ?? {})[0] ?? 0);
  };

  const shorten = async () => {
    await database.writeLock((tx) => tx.execute(`PRAGMA journal_size_limit = ${LOG_PAGES}`));
    for (let write = 1; write <= 2 && (await pages()) >= LOG_PAGES; write++) {
      await database.writeLock((tx) => tx.execute(`PRAGMA user_version = ${write}`));
      await new Promise((resolve) => setTimeout(resolve, QUIET_MS));
    }
  };

  database.registerListener({
    tablesUpdated: () => {
      clearTimeout(timer);
      // A database that was closed meanwhile needs none of it.
      timer = setTimeout(() => void shorten().catch(() => {}), QUIET_MS);
    },
  });
};
