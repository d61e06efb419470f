/*
 * Checks which connection a read ends up on, what it waits for and how fresh its rows are, with
 * `readBesideWrites` laid over fake adapters. The fakes supply the locks and record or name the
 * connection that served. Several tests hold `performance.now` still, so that the 50 ms after a
 * save don't run out on a slow machine, while the timers themselves go on in real time.
 */
import { DBAdapter, type DBLockOptions, type LockContext } from '@powersync/common';
import { makeMutex } from '@quorvelane/domain/makeMutex';
import { afterEach, expect, it, vi } from 'vitest';
import { LONG_READ } from '#/utils/longRead';
import { readBesideWrites } from './readBesideWrites';

afterEach(() => vi.restoreAllMocks());

type Work = (tx: LockContext) => Promise<unknown>;
type Three = [string, string, string];

const forEver = () => new Promise<void>(() => {});
/**
 * The prototype supplies the engine's other methods, such as `writeTransaction`, which
 * `readBesideWrites` binds even where a test gives only the locks.
 */
const adapterOf = (methods: object) => Object.assign(Object.create(DBAdapter.prototype) as DBAdapter, methods);

/** Lets one after the other at its writer; who has waited for too long leaves, as in the engine. */
const makeDatabase = () => {
  const queue: (() => Promise<void>)[] = [];
  let isTaken = false;
  const serve = async () => {
    // A single loop empties the queue; what is added meanwhile is picked up by the loop that
    // already runs.
    if (isTaken) return;
    isTaken = true;
    for (let next = queue.shift(); next; next = queue.shift()) await next();
    isTaken = false;
  };
  const turns: string[] = [];
  const writeLock = (work: Work, options?: DBLockOptions) =>
    new Promise((resolve, reject) => {
      const turn = async () => {
        turns.push('writer');
        // This context has no `getAll`, so the number of the next save can't be read and stays 0:
        // reads over this fake never wait for news of a save. A rejection goes to the caller and
        // doesn't stop the loop.
        await work({} as LockContext).then(resolve, reject);
      };
      queue.push(turn);
      void serve();
      const leave = () => {
        const place = queue.indexOf(turn);
        // Work that has begun is no longer in the queue, so the limit ends only the waiting.
        if (place < 0) return;
        queue.splice(place, 1);
        reject(new Error('timed out'));
      };
      if (options?.timeoutMs) setTimeout(leave, options.timeoutMs);
    });
  const readLock = (work: Work) => {
    turns.push('reader');
    return work({ getAll: async (sql: string) => [sql] } as unknown as LockContext);
  };
  const database = adapterOf({ writeLock, readLock });
  readBesideWrites(database, 1);
  return { database, turns, queue };
};

it('removes reads that went on without the writer from its queue, so that a save comes next', async () => {
  const { database, turns, queue } = makeDatabase();
  // Starts the 50 ms in which reads try the writer first. Without it, they would go straight to
  // the reader and never enter the queue.
  await database.writeLock(async () => {});
  let endSync = () => {};
  const sync = database.writeLock(() => new Promise<void>((resolve) => (endSync = resolve)));
  const reads = Promise.all([1, 2, 3].map((row) => database.readLock(async () => row)));
  expect(await reads).toEqual([1, 2, 3]);
  await vi.waitFor(() => expect(turns).toEqual(['writer', 'writer', 'reader', 'reader', 'reader']));

  // The limit in the queue is 1 ms longer than the read's own wait, so the entries may still be
  // there for a moment after the rows have arrived.
  await vi.waitFor(() => expect(queue).toEqual([]));
  turns.length = 0;
  const saved = database.writeLock(async () => {});
  endSync();
  await Promise.all([sync, saved]);
  // Had the three reads stayed in the queue, there would be four turns here, with the save as the
  // last.
  expect(turns).toEqual(['writer']);
});

it('reads through the writer right after a save', async () => {
  // A machine that pauses here for a moment would have saved it long ago.
  vi.spyOn(performance, 'now').mockReturnValue(1000);
  const { database, turns } = makeDatabase();
  await database.writeLock(async () => {});
  expect(await database.readLock(async () => 'saved')).toBe('saved');
  // The first turn is the save, the second the read: 1000 + 50 - 1000 leaves it 50 ms to get the
  // writer, which is free.
  expect(turns).toEqual(['writer', 'writer']);
});

it('asks a reader where the writer has given up the wait first', async () => {
  // Refuses only calls with a limit: the save gets through, while the read is turned away at once,
  // before its own timer fires.
  const writeLock = (work: Work, { timeoutMs }: DBLockOptions = {}) =>
    timeoutMs ? Promise.reject(new Error('timed out')) : work({} as LockContext);
  const database = adapterOf({ writeLock, readLock: (work: Work) => work({} as LockContext) });
  readBesideWrites(database, 1);
  await database.writeLock(async () => {});
  expect(await database.readLock(async () => 'saved')).toBe('saved');
});

it.each<[string, (database: DBAdapter, change: () => void) => Promise<unknown>]>([
  ['single change', (database, change) => database.writeLock(async () => change())],
  [
    'transaction that was committed a moment ago',
    (database, change) =>
      new Promise<void>((resolve) => {
        void database.writeTransaction(async (tx) => {
          change();
          await tx.commit();
          resolve();
          // The lock is never released, so `readBesideWrites` can learn of this save only from the
          // wrapped `commit`, not from the end of `writeLock`.
          await forEver();
        });
      }),
  ],
])('shows a %s also while the writer is taken and the reader hears of it late', async (_, save) => {
  // `stored` is what the writer sees, `heardOf` the older copy that the reader sees. The save
  // raises `next` from 1 to 2, by which a reader that lags is recognised.
  const stored = { next: 1, row: 'before' };
  let heardOf = { ...stored };
  // Answers each query with the whole state, so it serves both the question for `next` and the one
  // for the row. It takes a function because `heardOf` is replaced later.
  const answer = (state: () => object) => ({ getAll: async () => [state()], execute: async () => [state()] });
  let turn: Promise<unknown> = Promise.resolve();
  const writeLock = (work: Work) => {
    turn = turn.then(() => work(answer(() => stored) as unknown as LockContext));
    return turn;
  };
  const database = adapterOf({ writeLock, readLock: (work: Work) => work(answer(() => heardOf) as never) });
  readBesideWrites(database, 1);

  await save(database, () => Object.assign(stored, { next: 2, row: 'after' }));
  // No read gets the writer from here on, and this fake ignores limits, so a read that queues
  // there can go on only by its own timer.
  void writeLock(forEver);
  // 200 ms lie between the 50 ms for which a read waits for the writer and the 3000 ms after which
  // an old state is accepted. Until then the reader answers 1, less than 2, and is asked again.
  setTimeout(() => {
    heardOf = { ...stored };
  }, 200);
  // One question for each way to the reader: a shared turn, a long read's own turn, and a lock of
  // its own.
  const questions = [
    database.getAll('the row'),
    database.getAll(`the row ${LONG_READ}`),
    database.readLock((tx) => tx.getAll('the row')),
  ];
  for (const rows of await Promise.all(questions)) expect(rows).toMatchObject([{ row: 'after' }]);
});

it('asks in one turn for all that a screen wants at once, and lets others in when it has its rows', async () => {
  const { database, turns } = makeDatabase();
  const questions = ['patient', 'treatments', 'lab work'];
  expect(await Promise.all(questions.map((sql) => database.getAll(sql)))).toEqual(questions.map((sql) => [sql]));
  // With a single reader, the second and third questions join the turn that the first has opened.
  expect(turns).toEqual(['reader']);
  // Needs the only reader, so it gets an answer only if the shared turn has let go of it.
  expect(await database.readLock(async () => 'another')).toBe('another');
  expect(turns).toEqual(['reader', 'reader']);
});

/** Two readers and a writer, one use of each at a time. What begins with "long" ends when `answers` says so. */
const makeWithTwoReaders = () => {
  const free = ['first', 'second'];
  const answers: Record<string, () => void> = {};
  const connect = (name: string) => {
    const getAll = async (sql: string) => {
      // The key is set when the query begins, so the tests also use `answers` to see what is
      // running.
      if (sql.startsWith('long')) await new Promise<void>((resolve) => (answers[sql] = resolve));
      return [name];
    };
    return { getAll } as unknown as LockContext;
  };
  const readLock = async (work: Work) => {
    // Lends without waiting, and so relies on `readBesideWrites` to use no more than two readers
    // at once.
    const name = free.shift() as string;
    await work(connect(name)).finally(() => free.push(name));
  };
  const inTurn = makeMutex();
  const writeLock = (work: Work) => inTurn(() => work(connect('writer')));
  const database = adapterOf({ readLock, writeLock });
  readBesideWrites(database, 2);
  return { database, answers };
};

it('reads with two connections at the same time, and lets nothing wait for what takes long', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000);
  const { database, answers } = makeWithTwoReaders();
  const halves = [database.getAll('long half'), database.getAll('long other half')];
  await vi.waitFor(() => expect(Object.keys(answers)).toEqual(['long half', 'long other half']));
  // Neither turn can be joined any more and both readers are busy, so the small question goes
  // through the writer though nothing was saved.
  clock.mockReturnValue(2000);
  expect(await database.getAll('small')).toEqual(['writer']);

  answers['long other half']?.();
  expect(await halves[1]).toEqual(['second']);
  expect([await database.getAll('small'), await database.getAll('small')]).toEqual([['second'], ['second']]);
  answers['long half']?.();
  expect(await halves[0]).toEqual(['first']);
});

it('lets no save and no other question wait for reads that say that they take long', async () => {
  vi.spyOn(performance, 'now').mockReturnValue(1000);
  const { database, answers } = makeWithTwoReaders();
  await database.writeLock(async () => {});
  const [year, month, day] = ['year', 'month', 'day'].map((period) => `long ${period} ${LONG_READ}`) as Three;
  const figures = [year, month, day].map((sql) => database.getAll(sql));
  // Despite the save just before, these don't try the writer. The third waits until one of the two
  // readers is free.
  await vi.waitFor(() => expect(Object.keys(answers)).toEqual([year, month]));
  // Would hang if the third long read had taken the writer, as nothing has answered it yet.
  expect(await database.writeLock(async () => 'saved')).toBe('saved');
  expect(await database.getAll('small')).toEqual(['writer']);

  // The month ends first, so its reader, the second, is the first to be lent again and serves the
  // day.
  answers[month]?.();
  answers[year]?.();
  await vi.waitFor(() => expect(answers[day]).toBeDefined());
  answers[day]?.();
  expect(await Promise.all(figures)).toEqual([['first'], ['second'], ['second']]);
});

it('tells all who asked when the database can’t be read', async () => {
  // Both questions share one turn, so a single refused lock has to reach both callers.
  const database = adapterOf({ readLock: () => Promise.reject(new Error('closed')), writeLock: vi.fn() });
  readBesideWrites(database, 1);
  const answers = await Promise.allSettled([database.getAll('patient'), database.getAll('treatments')]);
  expect(answers.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
});
