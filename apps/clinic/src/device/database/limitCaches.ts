import type { DBAdapter, LockContext } from '@powersync/common';

/** What a connection keeps of the database in memory. Browsers with one connection have no reader. */
type CacheSizes = { writerKb: number; readerKb?: number };

/**
 * SQLite turns the size of a connection's cache into a number of pages when it is set, and keeps that number when the
 * pages turn out to be larger. That is so in a database that is still to be made: in its first session, each connection
 * would keep many times the size. So it is set once more when the database is there.
 */
export const limitCaches = (
  database: DBAdapter,
  { writerKb, readerKb }: CacheSizes,
  untilReady: () => Promise<void>,
) => {
  // The original locks, since this changes no rows: what waits for writes elsewhere need not hear of it.
  const [writeLock, readLock] = [database.writeLock.bind(database), database.readLock.bind(database)];
  const limit = (tx: LockContext, kilobytes: number) => tx.execute(`PRAGMA cache_size = -${kilobytes}`);
  untilReady()
    .then(() =>
      writeLock(async (writer) => {
        await limit(writer, writerKb);
        // While the writer is taken: a read may go through it, too.
        if (readerKb) await readLock((reader) => limit(reader, readerKb));
      }),
    )
    // A database that was closed meanwhile, or can't be opened, keeps nothing.
    .catch(() => {});
};
