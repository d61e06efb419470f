import type { DBAdapter, DBLockOptions } from '@powersync/common';
import { ReadingTurn, type Work } from './ReadingTurn';

/** A reader of its own connection may lag this long behind a finished write. */
const READER_LAG_MS = 50;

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

  let turn: ReadingTurn | undefined;
  const readTogether = <T>(work: Work<T>): Promise<T> => {
    if (!turn?.isOpen) turn = new ReadingTurn(read);
    return turn.read(work);
  };

  // Leaves the queue when it has gone on without the writer: many such reads would each hold up the next save once.
  const readThroughWriter = <T>(work: Work<T>, lagMs: number, readBeside: () => Promise<T>) =>
    new Promise<T>((resolve, reject) => {
      let isBegun = false;
      const timer = setTimeout(() => {
        isBegun = true;
        readBeside().then(resolve, reject);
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
  const readSaved = <T>(work: Work<T>, readBeside: () => Promise<T>) => {
    const lagMs = lastWriteAt + READER_LAG_MS - performance.now();
    return lagMs > 0 ? readThroughWriter(work, lagMs, readBeside) : readBeside();
  };
  database.readLock = (work, options) => readSaved(work, () => read(work, options));
  database.getAll = <T>(sql: string, parameters?: unknown[]) => {
    const work: Work<T[]> = (tx) => tx.getAll<T>(sql, parameters);
    return readSaved(work, () => readTogether(work));
  };
};
