import type { DBAdapter, LockContext } from '@powersync/common';

type Connections = Pick<DBAdapter, 'writeLock' | 'readLock'>;

/**
 * Returns a function that runs a statement on the connection that writes and on each of the `readers`. The engine lends
 * whichever is free, so it keeps those that have had theirs until all have. It takes the locks as they are now: what
 * waits for writes elsewhere need not hear of these, which change no rows.
 */
export const onEachConnection = (database: Connections, readers: number) => {
  const writeLock = database.writeLock.bind(database);
  const readLock = database.readLock.bind(database);
  return (sql: string): Promise<void> => {
    const runOn = async (tx: LockContext, readersLeft: number): Promise<void> => {
      await tx.execute(sql);
      if (readersLeft > 0) await readLock((next) => runOn(next, readersLeft - 1));
    };
    return writeLock((tx) => runOn(tx, readers));
  };
};
