import { LogLevels } from '@powersync/common';
import type { ResolvedWebSQLOpenOptions } from '@powersync/web';
import { createId } from '#/utils/createId';

/**
 * Opens the connection that reads while the one that writes is still being opened: each first reads the description of
 * the whole database, and the engine would have them do so one after the other. When it asks this worker, it gets the
 * connection that is open already. The database must be there.
 */
export const openReaderAhead = (
  { dbFilename, vfs, encryptionKey, temporaryStorage, cacheSizeKb }: ResolvedWebSQLOpenOptions,
  worker: Worker,
  engineIsOpen: () => Promise<void>,
) => {
  const lockName = `reader-ahead-${createId()}`;
  const database = {
    filename: dbFilename,
    readonly: true,
    vfs,
    encryptionKey,
    temporaryStorage,
    cacheSizeKb,
    preparedStatementsCache: 0,
  };
  const ask = () => {
    // As the engine itself asks (by Comlink, which would stop listening there once its own end is no longer used here).
    const value = { database, logLevel: LogLevels.error, lockName };
    worker.postMessage({ id: lockName, type: 'APPLY', path: ['connect'], argumentList: [{ type: 'RAW', value }] });
    return engineIsOpen();
  };
  // When this lock is released, the worker takes the page for gone. By then the engine itself keeps the connection
  // open.
  navigator.locks.request(lockName, ask).catch(() => {});
};
