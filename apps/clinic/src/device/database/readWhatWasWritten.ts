import type { DBAdapter } from '@powersync/common';

/** A reader of its own connection may lag this long behind a finished write. */
const READER_LAG_MS = 50;

/**
 * Lets reads that follow a write go through the writer's connection, so that a screen never shows the state
 * before what was just saved.
 */
export const readWhatWasWritten = (database: DBAdapter) => {
  const readLock = database.readLock.bind(database);
  const writeLock = database.writeLock.bind(database);
  let lastWriteAt = Number.NEGATIVE_INFINITY;

  database.writeLock = async (work, options) => {
    try {
      return await writeLock(work, options);
    } finally {
      lastWriteAt = performance.now();
    }
  };
  database.readLock = (work, options) =>
    performance.now() - lastWriteAt < READER_LAG_MS ? writeLock(work, options) : readLock(work, options);
};
