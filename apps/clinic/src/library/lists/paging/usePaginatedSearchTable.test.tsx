/*
 * Runs `usePaginatedSearchTable` against a test database whose rows are written with plain SQL.
 * Before each test a new database is opened, its search is configured, and it is put into
 * `system$` together with a `watch` built on its change events. A write then reaches the mounted
 * hook through `watch`, and the tests wait until the items follow. One query client serves all
 * tests, so cached pages outlive a test; a list that must start empty passes `keys` of its own.
 */
import { ObservableHint } from '@legendapp/state';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react';
import type { KyselyPlugin } from 'kysely';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { SystemProvider } from '#/library/data/liveQueries';
import type { PowerSyncSystem, WatchOptions } from '#/library/data/PowerSyncSystem';
import { configureFts } from '#/library/data/search/configureFts';
import { system$ } from '#/library/data/system';
import { openTestDatabase } from '#test/openTestDatabase';
import { completedList } from './completedList';
import type { BuildListQuery } from './ListQuery';
import { useInSight } from './rowsInSight';
import { usePaginatedSearchTable } from './usePaginatedSearchTable';

// Vitest moves this call above the imports, so the factory has to load `observable` itself.
vi.mock('#/library/data/system', async () => {
  const { observable } = await import('@legendapp/state');
  return { system$: observable(null) };
});

let opened: Awaited<ReturnType<typeof openTestDatabase>>;

beforeEach(async () => {
  opened = await openTestDatabase();
  const { powersync } = opened;
  await configureFts(opened);
  const watch = async (
    sql: string,
    parameters: unknown[],
    { onResult }: { onResult: () => void },
    options: WatchOptions,
  ) => {
    const tables = await powersync.resolveTables(sql, parameters);
    // `tables` and `triggerImmediate` follow the spread and so win over `options`. The callback
    // also runs once at the start, before anything has changed.
    powersync.onChange({ onChange: onResult }, { ...options, tables, triggerImmediate: true });
  };
  const system = { ...opened, dialect: 'sqlite3', dbHelpers, watch };
  // Opaque, so that Legend-State keeps the system as one value and doesn't wrap the database
  // inside it in proxies.
  system$.set(ObservableHint.opaque(system as unknown as PowerSyncSystem));
});
afterEach(() => opened.powersync.close());

const queryClient = new QueryClient({ defaultOptions: { queries: { staleTime: Number.POSITIVE_INFINITY } } });
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <SystemProvider>{children}</SystemProvider>
  </QueryClientProvider>
);

/**
 * A plain Kysely query has neither `between` nor `ids`: its pages are found by offset, and an
 * update reads the whole stretch again.
 */
const build = vi.fn<BuildListQuery<{ id: string; first_name: string | null }>>((db) =>
  db.selectFrom('patient_profiles').select(['id', 'first_name']).orderBy('first_name'),
);

const add = (...names: string[]) =>
  act(() =>
    opened.powersync.writeTransaction(async (tx) => {
      for (const name of names) {
        await tx.execute('INSERT INTO patient_profiles (id, first_name) VALUES (uuid(), ?)', [name]);
      }
    }),
  );

it('shows page after page, what is searched for, and what others add meanwhile', async () => {
  await add('أحمد', 'بشار', 'جواد');
  const { result, rerender } = renderHook(
    ({ filterText }) =>
      usePaginatedSearchTable({
        table: 'patient_profiles',
        filterText,
        buildQuery: build,
        pageSize: 2,
        withFilteredCount: true,
      }),
    { wrapper, initialProps: { filterText: '' } },
  );
  const names = () => result.current.items.map(({ first_name }) => first_name);
  await waitFor(() => expect(names()).toEqual(['أحمد', 'بشار']));
  await act(() => result.current.fetchNextPage());
  await waitFor(() => expect(names()).toEqual(['أحمد', 'بشار', 'جواد']));
  // The second page brought one row where two were asked for, which marks the end.
  expect(result.current.hasNextPage).toBe(false);
  await waitFor(() => expect(result.current.filteredCount).toBe(3));

  // Sorts between two loaded rows, so it must appear in their midst. The update asks for 3 + 70
  // rows, which leaves room for it.
  await add('تيم');
  await waitFor(() => expect(names()).toEqual(['أحمد', 'بشار', 'تيم', 'جواد']));
  await waitFor(() => expect(result.current.filteredCount).toBe(4));

  // Typed without the hamza that the stored name has; the highlight below keeps the stored
  // spelling.
  rerender({ filterText: 'احمد' });
  await waitFor(() => expect(names()).toEqual(['أحمد']));
  // Not waited for: the count must come with the rows as a number. One still to be counted would
  // be undefined for at least 250 ms.
  expect(result.current.filteredCount).toBe(1);
  expect(Object.values(result.current.highlights)[0]?.first_name).toBe('\ue000أحمد\ue001');
  await add('أحمد');
  await waitFor(() => expect(names()).toEqual(['أحمد', 'أحمد']));
  // The cached rows of the empty search lack the name just added, so coming back to them has to
  // reload them.
  rerender({ filterText: '' });
  await waitFor(() => expect(names()).toEqual(['أحمد', 'أحمد', 'بشار', 'تيم', 'جواد']));

  await waitFor(() => expect(result.current.filteredCount).toBe(5));
  await waitFor(() => expect(result.current.isRefreshing).toBe(false));
  build.mockClear();
  // Once settled, the list must not go on reloading itself. The wait is longer than the 250 ms
  // after which a count starts.
  await act(() => new Promise((resolve) => setTimeout(resolve, 400)));
  expect(build).not.toHaveBeenCalled();
});

it('searches for a single letter only if no other follows at once', async () => {
  await add('سامر', 'سعاد', 'هدى');
  const { result, rerender } = renderHook(
    ({ filterText }) => usePaginatedSearchTable({ table: 'patient_profiles', filterText, buildQuery: build }),
    { wrapper, initialProps: { filterText: '' } },
  );
  await waitFor(() => expect(result.current.items).toHaveLength(3));
  const getAll = vi.spyOn(opened.powersync, 'getAll');
  rerender({ filterText: 'س' });
  // Well within the 200 ms that a single letter waits, so its request is aborted before it reaches
  // the database.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  rerender({ filterText: 'سا' });
  await waitFor(() => expect(result.current.items).toHaveLength(1));
  expect(getAll.mock.calls.filter(([, parameters]) => parameters?.includes('س'))).toEqual([]);
  rerender({ filterText: 'س' });
  await waitFor(() => expect(result.current.items).toHaveLength(2));
});

it('reads anew what is in sight after a change, and the rest when it comes there', async () => {
  // Padded, so that the order of the texts is that of the numbers and each name equals its index.
  const nameOf = (index: number) => String(index).padStart(3, '0');
  await add(...Array.from({ length: 210 }, (_, index) => nameOf(index)));
  const read = vi.fn();
  const { result } = renderHook(
    () =>
      usePaginatedSearchTable<{ id: string; first_name: string | null }>({
        table: 'patient_profiles',
        keys: ['in sight'],
        watchedTables: ['patient_profiles'],
        buildQuery: (db) =>
          completedList(db.selectFrom('patient_profiles').select('id').orderBy('first_name'), (ids) => {
            read();
            return db
              .selectFrom('patient_profiles')
              .select(['id', 'first_name'])
              .where('id', 'in', ids)
              .orderBy('first_name');
          }),
      }),
    { wrapper },
  );
  const rows = () => result.current.items;
  // The third page is full, too, so only a fourth, empty one shows that the list has ended.
  for (const count of [70, 140, 210]) {
    await waitFor(() => expect(rows()).toHaveLength(count));
    await act(() => result.current.fetchNextPage());
  }
  await waitFor(() => expect(result.current.isRefreshing).toBe(false));

  const before = rows();
  // With row 0 in sight, rows 0 to 49 count as near: 001 is read again, 200 is not.
  renderHook(() => useInSight(before[0]?.id ?? ''));
  await act(() =>
    opened.powersync.writeTransaction(async (tx) => {
      for (const name of ['001', '200']) {
        await tx.execute(
          "UPDATE patient_profiles SET last_name = 'new', first_name = first_name || '+' WHERE first_name = ?",
          [name],
        );
      }
      await tx.execute("DELETE FROM patient_profiles WHERE first_name = '100'");
      await tx.execute("INSERT INTO patient_profiles (id, first_name) VALUES (uuid(), '150+')");
    }),
  );
  await waitFor(() => expect(rows()[1]?.first_name).toBe('001+'));
  expect(rows()).toHaveLength(210);
  // New rows are read even out of sight. Without 100, rows 101 to 150 move up by one, and 150+
  // takes index 150, so everything behind it keeps its place.
  expect(rows()[150]?.first_name).toBe('150+');
  // The very same object, still with its old name, although the database has changed it.
  expect(rows()[200]).toBe(before[200]);
  expect(rows()[120]).toBe(before[121]);

  // Row 199 is marked as outdated, so its appearance starts an update. Rows from 149 on are now
  // near, which takes in 200 but not 120.
  renderHook(() => useInSight(before[199]?.id ?? ''));
  await waitFor(() => expect(rows()[200]?.first_name).toBe('200+'));
  expect(rows()[120]).toBe(before[121]);
});

it('shows what changed while the first page was being read', async () => {
  await add('before');
  let isRead = false;
  let show = () => {};
  const shown = new Promise<void>((resolve) => {
    show = resolve;
  });
  const slowly: KyselyPlugin = {
    transformQuery: ({ node }) => node,
    // Runs when the database has already answered, so the withheld rows still say "before". After
    // `show` the promise stays resolved, and later reads pass straight through.
    transformResult: async ({ result }) => {
      isRead = true;
      await shown;
      return result;
    },
  };
  const { result } = renderHook(
    () =>
      usePaginatedSearchTable<{ id: string; first_name: string | null }>({
        table: 'patient_profiles',
        keys: ['slowly'],
        watchedTables: ['patient_profiles'],
        buildQuery: (db) =>
          completedList(db.selectFrom('patient_profiles').select('id'), (ids) =>
            db.withPlugin(slowly).selectFrom('patient_profiles').select(['id', 'first_name']).where('id', 'in', ids),
          ),
      }),
    { wrapper },
  );
  await waitFor(() => expect(isRead).toBe(true));
  await act(() => opened.powersync.execute("UPDATE patient_profiles SET first_name = 'after'"));
  // Longer than the list takes to hear of the change.
  await act(() => new Promise((resolve) => setTimeout(resolve, 200)));
  // The change came while the list had no items to mark as outdated. It is remembered in
  // `hasChanged`, and the next update marks the rows that have arrived since.
  show();
  await waitFor(() => expect(result.current.items[0]?.first_name).toBe('after'));
});
