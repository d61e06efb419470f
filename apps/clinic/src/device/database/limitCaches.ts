/**
 * SQLite turns the size of a connection's cache into a number of pages when it is set, and keeps that number when the
 * pages turn out to be larger. That is so in a database that is still to be made: in its first session, each connection
 * would keep many times the size. So it is set once more when the database is there.
 */
export const limitCaches = (
  runOnEachConnection: (sql: string) => Promise<void>,
  kilobytes: number,
  untilReady: () => Promise<void>,
) => {
  untilReady()
    .then(() => runOnEachConnection(`PRAGMA cache_size = -${kilobytes}`))
    // A database that was closed meanwhile, or can't be opened, keeps nothing.
    .catch(() => {});
};
