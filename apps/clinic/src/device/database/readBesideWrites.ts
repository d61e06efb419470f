import type { DBAdapter, DBLockOptions, LockContext } from '@powersync/common';

/** A reader of its own connection may lag this long behind a finished write. */
const READER_LAG_MS = 50;

type Work<T> = (tx: LockContext) => Promise<T>;

/**
 * Decides which connection a read goes through. The engine shares surplus reads out to the writer, where they
 * would wait for the sync: a first download holds it for many seconds. So no more of them run at once than there
 * are `readers`. Only what follows a write goes through the writer, so that a screen never shows the state before
 * what was just saved; and if the writer is taken, no longer than a reader could lag.
 */
export const readBesideWrites = (database: DBAdapter, readers: number) => {
  const readLock = database.readLock.bind(database);
  const writeLock = database.writeLock.bind(database);
  let lastWriteAt = Number.NEGATIVE_INFINITY;
  let free = readers;
  const waiting: (() => void)[] = [];

  const read = async <T>(work: Work<T>, options?: DBLockOptions): Promise<T> => {
    if (free > 0) free--;
    else await new Promise<void>((resolve) => waiting.push(resolve));
    try {
      return await readLock(work, options);
    } finally {
      const next = waiting.shift();
      if (next) next();
      else free++;
    }
  };

  // Leaves the queue when it has gone on without the writer: many such reads would each hold up the next save once.
  const readThroughWriter = <T>(work: Work<T>, lagMs: number, options?: DBLockOptions) =>
    new Promise<T>((resolve, reject) => {
      let isBegun = false;
      const timer = setTimeout(() => {
        isBegun = true;
        read(work, options).then(resolve, reject);
      }, lagMs);
      writeLock(
        async (tx) => {
          if (isBegun) return;
          isBegun = true;
          clearTimeout(timer);
          await work(tx).then(resolve, reject);
        },
        { timeoutMs: lagMs + 1 },
      ).catch((error) => {
        clearTimeout(timer);
        if (!isBegun) reject(error);
      });
    });

  database.writeLock = async (work, options) => {
    try {
      return await writeLock(work, options);
    } finally {
      lastWriteAt = performance.now();
    }
  };
  database.readLock = (work, options) => {
    const lagMs = lastWriteAt + READER_LAG_MS - performance.now();
    return lagMs > 0 ? readThroughWriter(work, lagMs, options) : read(work, options);
  };
};
