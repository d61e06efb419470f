/*
 * Runs `LiveQuery` on a real test database, with a small system around it that supplies only what
 * the query uses. Writes reach the query through PowerSync's table notices and `TableChanges`, so
 * results arrive a little later and the tests poll for them. Where nothing should happen, they
 * wait a fixed time or count calls.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { dbHelpers } from './dbHelpers';
import { LiveQuery, type LiveSystem } from './LiveQuery';
import { TableChanges } from './TableChanges';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
let system: LiveSystem;

beforeEach(async () => {
  database = await openTestDatabase();
  const { powersync, db } = database;
  const changes = new TableChanges();
  powersync.database.registerListener({ tablesUpdated: ({ tables }) => changes.note(tables) });
  system = {
    // A getter, because the query notes the count at the start of each run and needs the value of
    // that moment.
    get changeCount() {
      return changes.count;
    },
    db,
    dialect: 'sqlite3',
    dbHelpers,
    watch: async (sql, parameters, { onResult }, { signal, tables, since }) => {
      const watched = await powersync.resolveTables(sql, [...parameters], { tables });
      // Following starts before the check for earlier changes, so that none can fall between the
      // two. Without `since` there are no usable rows, and the query is told to run at once.
      changes.follow(watched, onResult, signal);
      if (since === undefined || changes.haveChanged(watched, since)) onResult();
    },
  };
});
afterEach(() => database.powersync.close());

const add = (table: 'chairs' | 'labs', name: string) =>
  database.powersync.execute(`INSERT INTO ${table} (id, name) VALUES (?, ?)`, [name, name]);

const listen = () => {
  const query = new LiveQuery(system, (db) => db.selectFrom('chairs').select('name').orderBy('name'), undefined, false);
  const listener = vi.fn();
  return { query, listener, stop: query.subscribe(listener) };
};

it('shows what is there, then every change, and stops with its last listener', async () => {
  await add('chairs', 'أ');
  const { query, listener, stop } = listen();
  expect(query.getResult()).toMatchObject({ data: undefined, isLoading: true });
  await vi.waitFor(() => expect(query.getResult().data).toEqual([{ name: 'أ' }]));
  const [first] = query.getResult().data ?? [];

  await add('chairs', 'ب');
  await vi.waitFor(() => expect(query.getResult().data).toEqual([{ name: 'أ' }, { name: 'ب' }]));
  // The row for the first chair is the same object as before, although the query has read both
  // rows anew; components can rely on that to skip a render.
  expect(query.getResult().data?.[0]).toBe(first);

  const draws = listener.mock.calls.length;
  await add('labs', 'مخبر');
  // The rows come back equal, so even this forced run calls no listener.
  await query.refresh();
  expect(listener).toHaveBeenCalledTimes(draws);

  stop();
  await add('chairs', 'ج');
  await new Promise((resolve) => setTimeout(resolve, 80));
  expect(query.getResult().data).toHaveLength(2);
  // Without listeners, changes go unnoticed and the old 2 rows stay, but a run on request still
  // reads all 3.
  await query.refresh();
  expect(query.getResult().data).toHaveLength(3);
});

it('keeps the last good rows when a run fails, and says so', async () => {
  await add('chairs', 'أ');
  const { query, stop } = listen();
  await vi.waitFor(() => expect(query.getResult().data).toHaveLength(1));
  stop();
  // The query reads this view, so its next run is bound to fail. The listener has gone by then,
  // which leaves the explicit refresh as the one run under test.
  await database.powersync.execute('DROP VIEW chairs');
  await query.refresh();
  expect(query.getResult()).toMatchObject({ data: [{ name: 'أ' }], error: expect.any(Error) });
});

it('delays updates for listeners that can wait, until another one subscribes', async () => {
  const query = new LiveQuery(system, (db) => db.selectFrom('chairs').select('name'), undefined, false);
  // The real function is kept before the spy replaces the global one; the mock would otherwise
  // call itself.
  const { setTimeout } = globalThis;
  // The end of the wait comes when this test says so, however slow the machine is.
  const end = vi.fn();
  const timers = vi.spyOn(globalThis, 'setTimeout').mockImplementation(((run: () => void, delay?: number) => {
    // `LiveQuery` hands its own `refresh` to the timer, so identity picks out the delayed run.
    // Other timers work as usual.
    if (run !== query.refresh) return setTimeout(run, delay);
    end.mockImplementation(run);
    // A real handle is still returned: the query takes it as the sign that a run is pending, and
    // clears it later.
    return setTimeout(() => {});
  }) as typeof setTimeout);
  const untilWaiting = () => vi.waitFor(() => expect(end.getMockImplementation()).toBeDefined());

  const stopWaiting = query.subscribe(vi.fn(), true);
  // The first rows are fetched without delay even for a listener that can wait, as there is
  // nothing to show yet.
  await vi.waitFor(() => expect(query.getResult().data).toEqual([]));
  await add('chairs', 'أ');
  await untilWaiting();
  expect(query.getResult().data).toEqual([]);
  const stop = query.subscribe(vi.fn());
  await vi.waitFor(() => expect(query.getResult().data).toHaveLength(1));
  stop();

  // Drops the captured run, so that `untilWaiting` can't be satisfied by the previous wait.
  end.mockReset();
  await add('chairs', 'ب');
  await untilWaiting();
  expect(query.getResult().data).toHaveLength(1);
  end();
  await vi.waitFor(() => expect(query.getResult().data).toHaveLength(2));
  stopWaiting();
  timers.mockRestore();
});

it('runs again for a returning listener only if its tables have changed', async () => {
  await add('chairs', 'أ');
  const run = vi.fn();
  const query = new LiveQuery(
    system,
    (db) => {
      const chairs = db.selectFrom('chairs').select('name').orderBy('name');
      const execute = () => {
        run();
        return chairs.execute();
      };
      // Compiling is passed through uncounted: each new watch compiles the query to find its
      // tables, and only executions matter here.
      return { compile: () => chairs.compile(), execute };
    },
    undefined,
    true,
  );
  await query.load();
  // Subscribes and leaves at once. The rows from `load` are still current, so neither this nor the
  // next subscription runs the query.
  query.subscribe(vi.fn())();
  const stop = query.subscribe(vi.fn());
  await add('labs', 'مخبر');
  await new Promise((resolve) => setTimeout(resolve, 80));
  expect(run).toHaveBeenCalledTimes(1);

  stop();
  // Written while nobody listens. The next subscription passes the count from the last run, finds
  // that `chairs` has changed since, and reads again.
  await add('chairs', 'ب');
  query.subscribe(vi.fn());
  await vi.waitFor(() => expect(query.getResult().data).toHaveLength(2));
});
