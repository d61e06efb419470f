/*
 * Checks how reads and writes are gathered under one lock, when that lock is let go, and whom an
 * error reaches. The fake lock opens a new list for each turn, and its statements take 10 ms of
 * fake time, so `turns` shows what ran together and in which order.
 */
import { DBAdapter, type LockContext } from '@powersync/common';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { shareTurns } from './shareTurns';

type Work = (tx: LockContext) => Promise<unknown>;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Tells what ran in each turn. */
const makeDatabase = () => {
  const turns: string[][] = [];
  const writeLock = vi.fn(async (work: Work) => {
    const ran: string[] = [];
    turns.push(ran);
    const execute = async (sql: string) => {
      ran.push(sql);
      await wait(10);
      return [sql];
    };
    await work({ execute, getAll: execute } as unknown as LockContext);
  });
  const database = Object.assign(Object.create(DBAdapter.prototype) as DBAdapter, { writeLock });
  // Replaces the locks on the database, while the mock returned below stays the lock underneath,
  // which a test can make fail.
  shareTurns(database);
  return { database, turns, writeLock };
};

it('runs a page’s reads and writes under one lock, but none within another’s transaction', async () => {
  const { database, turns } = makeDatabase();
  const search = async () => {
    await database.getAll('rows');
    await database.getAll('highlights');
  };
  const save = () =>
    database.writeTransaction(async (tx) => {
      await tx.execute('insert');
      await wait(20);
    });
  void search();
  void save();
  await vi.runAllTimersAsync();
  // The save takes 50 ms, three statements and the wait of 20. `highlights` is requested meanwhile
  // but runs only after `COMMIT`, at about 60 ms, within the 150 ms of the turn.
  expect(turns).toEqual([['rows', 'BEGIN IMMEDIATE', 'insert', 'COMMIT', 'highlights']]);
});

it('lets the sync in between when a page goes on asking', async () => {
  const { database, turns } = makeDatabase();
  const answers = Promise.all(Array.from({ length: 40 }, (_, row) => database.getAll(`row ${row}`)));
  await vi.runAllTimersAsync();
  expect(await answers).toHaveLength(40);
  // 40 queries of 10 ms need 400 ms, but a turn starts no more jobs after 150 ms, so about 15 fit
  // into each.
  expect(turns.length).toBeGreaterThan(1);
  expect(turns.flat()).toHaveLength(40);
});

it('rejects all waiting queries when the lock fails, but only the faulty one when a query fails', async () => {
  const { database, writeLock } = makeDatabase();
  // A refused lock runs no job, so both are still in the queue and are rejected from there.
  writeLock.mockRejectedValueOnce(new Error('closed'));
  const lost = Promise.allSettled([database.getAll('rows'), database.execute('insert')]);
  await vi.runAllTimersAsync();
  expect((await lost).map(({ status }) => status)).toEqual(['rejected', 'rejected']);

  const fail = () => Promise.reject(new Error('no such column'));
  // Here the lock is granted: the error goes to its own caller, and the next job still runs.
  const answers = Promise.allSettled([database.readLock(fail), database.getAll('rows')]);
  await vi.runAllTimersAsync();
  expect((await answers).map(({ status }) => status)).toEqual(['rejected', 'fulfilled']);
});
