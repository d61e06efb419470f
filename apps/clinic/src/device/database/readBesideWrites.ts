import type { DBAdapter, DBLockOptions, LockContext } from '@powersync/common';
import { LONG_READ } from '#/utils/longRead';
import { pause } from '#/utils/pause';
import { ReadingTurn, type Work } from './ReadingTurn';

/** How long a reading connection usually needs until it sees a finished write. */
const READER_LAG_MS = 50;
/** After this time, a reader that still returns the old state is used all the same. */
const LONGEST_LAG_MS = 3000;
const ASK_AGAIN_MS = 5;

/**
 * The engine's number of the next save. A connection that returns the same number as the writer sees all that was saved
 * here.
 */
const readNextSave = async (tx: LockContext): Promise<number> =>
  (await tx.getAll<{ next: number }>('SELECT next_tx AS next FROM ps_tx'))[0]?.next ?? 0;

/**
 * Decides which connection a read goes through. The engine shares surplus reads out to the writer, where they
 * would wait for the sync: a first download holds it for many seconds. So no more of them run at once than there
 * are `readers`. Two kinds go through the writer: what follows a write, so that a screen never shows the state before
 * what was just saved, and what would wait behind the figures of many years. If the writer is taken, they soon go to a
 * reader all the same, and wait there until that one is free and has heard of the save. What takes long itself
 * (`LONG_READ`) never goes through the writer, and has its reader to itself.
 */
export const readBesideWrites = (database: DBAdapter, readers: number) => {
  const readLock = database.readLock.bind(database);
  const writeLock = database.writeLock.bind(database);
  const writeTransaction = database.writeTransaction.bind(database);
  let lastWriteAt = Number.NEGATIVE_INFINITY;
  let nextSave = 0;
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

  /** For each use of a reader, the last save that it sees. */
  const heardOf = new WeakMap<LockContext, number>();
  const afterNews =
    <T>(work: Work<T>): Work<T> =>
    async (tx) => {
      while ((heardOf.get(tx) ?? 0) < nextSave && performance.now() < lastWriteAt + LONGEST_LAG_MS) {
        const next = await readNextSave(tx);
        heardOf.set(tx, next);
        if (next < nextSave) await pause(ASK_AGAIN_MS);
      }
      return work(tx);
    };

  let readsAlone = 0;
  const readAlone = async <T>(work: Work<T>, options?: DBLockOptions): Promise<T> => {
    readsAlone++;
    try {
      return await read(work, options);
    } finally {
      readsAlone--;
    }
  };

  let turns: ReadingTurn[] = [];
  /** The turns that a read may join. One that has just ended counts as over, though its reader is released later. */
  const openTurns = () => {
    turns = turns.filter(({ reads }) => reads > 0);
    return turns.filter(({ isOpen }) => isOpen);
  };
  /** Whether each reader is busy with something long: by then nothing else may join its turn. */
  const isWaitLong = () => openTurns().length === 0 && turns.length >= readers;

  const readInNewTurn = <T>(work: Work<T>, openMs?: number): Promise<T> => {
    const turn = new ReadingTurn(read, openMs);
    turns.push(turn);
    return turn.read(work);
  };
  // What is requested at once is shared out among the readers.
  const readTogether = <T>(work: Work<T>): Promise<T> => {
    const [leastBusy] = openTurns().sort((one, other) => one.reads - other.reads);
    return leastBusy && turns.length + readsAlone >= readers ? leastBusy.read(work) : readInNewTurn(work);
  };

  // A read that went on without the writer also leaves its queue: otherwise many of them would hold up the next save.
  const readThroughWriter = <T>(work: Work<T>, lagMs: number, readBeside: () => Promise<T>) =>
    new Promise<T>((resolve, reject) => {
      let isBegun = false;
      const begin = async (read: () => Promise<T>) => {
        if (isBegun) return;
        isBegun = true;
        clearTimeout(timer);
        await read().then(resolve, reject);
      };
      const goBeside = () => begin(readBeside);
      const timer = setTimeout(goBeside, lagMs);
      writeLock((tx) => begin(() => work(tx)), { timeoutMs: lagMs + 1 }).catch(goBeside);
    });

  database.writeLock = async (work, options) => {
    try {
      return await writeLock(async (tx) => {
        const result = await work(tx);
        // `ps_tx` doesn't exist yet during the engine's first writes.
        nextSave = await readNextSave(tx).catch(() => nextSave);
        return result;
      }, options);
    } finally {
      lastWriteAt = performance.now();
    }
  };
  // The caller goes on when its transaction is committed, a moment before the writer's lock is released. Its reads must
  // already see the save.
  database.writeTransaction = (work, options) =>
    writeTransaction((tx) => {
      const commit = tx.commit.bind(tx);
      tx.commit = async () => {
        tx.commit = commit;
        const next = await readNextSave(tx).catch(() => nextSave);
        await commit();
        nextSave = next;
        lastWriteAt = performance.now();
      };
      return work(tx);
    }, options);
  const readSaved = <T>(work: Work<T>, readBeside: () => Promise<T>) => {
    const lagMs = isWaitLong() ? READER_LAG_MS : lastWriteAt + READER_LAG_MS - performance.now();
    return lagMs > 0 ? readThroughWriter(work, lagMs, readBeside) : readBeside();
  };
  database.readLock = (work, options) => readSaved(work, () => readAlone(afterNews(work), options));
  database.getAll = <T>(sql: string, parameters?: unknown[]) => {
    const work: Work<T[]> = (tx) => tx.getAll<T>(sql, parameters);
    if (sql.includes(LONG_READ)) return readInNewTurn(afterNews(work), 0);
    return readSaved(work, () => readTogether(afterNews(work)));
  };
};
