import type { DBAdapter, LockContext } from '@powersync/common';

/**
 * SQLite turns the size of a connection's cache into a number of pages when it is set, and keeps that number when the
 * pages turn out to be larger. That is so in a database that is still to be made: in its first session, each connection
 * would keep many times the size. So it is set once more when the database is there.
 */
export const limitCaches = (database: DBAdapter, kilobytes: number, untilReady: () => Promise<void>) => {
  // The original locks, since this changes no rows: what waits for writes elsewhere need not hear of it.
  const connections = [database.writeLock.bind(database), database.readLock.bind(database)];
  untilReady()
    .then(() =>
      Promise.all(connections.map((use) => use((tx: LockContext) => tx.execute(`PRAGMA cache_size = -${kilobytes}`)))),
    )
    // A database that was closed meanwhile, or can't be opened, keeps nothing.
    .catch(() => {});
};
