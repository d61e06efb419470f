/*
 * Renders small components on the live query hooks, or drives the cached queries directly, with a
 * hand-made system in place of PowerSync. `execute` supplies the rows, while each system's `watch`
 * decides whether and when a change is reported. The system, the focus flag and `execute` are
 * shared by the tests, so a test sets what it depends on before it renders. Together they cover
 * suspending, failing, covered screens, prefetching and the status.
 */
import { ObservableHint } from '@legendapp/state';
import { act, render, screen } from '@testing-library/react';
import { Suspense, useMemo } from 'react';
import { expect, it, vi } from 'vitest';
import type { BuildQuery } from './LiveQuery';
import {
  SystemProvider,
  skipToken,
  useLiveQuery,
  useLiveSuspenseQuery,
  usePrefetchLiveQueries,
  useSystemStatus,
} from './liveQueries';
import { awaitedQueryOf, queryOf } from './liveQueryCache';
import type { PowerSyncSystem } from './PowerSyncSystem';
import { system$ } from './system';

vi.mock('./system', async () => {
  const { observable } = await import('@legendapp/state');
  return { system$: observable(null) };
});

const screenInFront = vi.hoisted(() => ({ isFocused: true }));
vi.mock('expo-router', () => ({ useIsFocused: () => screenInFront.isFocused }));

const execute = vi.fn(async () => [{ name: 'رنا' }]);
/**
 * Each call returns a new function that compiles to the same SQL and parameters, so a test can ask
 * for the same rows with a different builder.
 */
const createBuildMembersQuery = (clinicId: string) =>
  (() => ({ compile: () => ({ sql: 'members of ?', parameters: [clinicId] }), execute })) as unknown as BuildQuery<{
    name: string;
  }>;

function Members() {
  // React throws away the memo of a component that suspends before it has mounted, so every new
  // attempt gets another builder here.
  const { data } = useLiveSuspenseQuery(useMemo(() => createBuildMembersQuery('clinic'), []));
  return <p>{data.map(({ name }) => name)}</p>;
}

it('shows a suspended screen once its rows are there, though each render makes a new builder', async () => {
  system$.set(ObservableHint.opaque({ dialect: 'sqlite3', watch: async () => {} } as unknown as PowerSyncSystem));
  await act(async () => {
    render(
      <SystemProvider>
        <Suspense fallback="…">
          <Members />
        </Suspense>
      </SystemProvider>,
    );
  });
  expect(await screen.findByText('رنا')).toBeTruthy();
  // If each builder had a query of its own, every attempt would read again and suspend again.
  expect(execute).toHaveBeenCalledTimes(1);
});

it('runs a failed query again when the screen is retried, also with the same builder', async () => {
  const system = { dialect: 'sqlite3', watch: async () => {} } as unknown as PowerSyncSystem;
  const build = createBuildMembersQuery('another clinic');
  vi.useFakeTimers();
  execute.mockRejectedValueOnce(new Error('The database is busy'));
  // The failure ends up in the result and does not reject `load`, so this await goes through.
  await awaitedQueryOf(system, build).load();
  expect(awaitedQueryOf(system, build).getResult().error).toBeDefined();
  await vi.advanceTimersByTimeAsync(2000);
  await awaitedQueryOf(system, build).load();
  expect(awaitedQueryOf(system, build).getResult()).toMatchObject({ data: [{ name: 'رنا' }], error: undefined });
  vi.useRealTimers();
});

it('forgets a failure that nobody follows any more, so that a screen that showed it can be tried again', async () => {
  // Reports a change as soon as somebody subscribes, so following the query is enough to run it
  // without `load`.
  const watch = async (_sql: string, _parameters: unknown, { onResult }: { onResult: () => void }) => onResult();
  const system = { dialect: 'sqlite3', watch } as unknown as PowerSyncSystem;
  const query = queryOf(system, createBuildMembersQuery('clinic'));
  vi.useFakeTimers();
  execute.mockRejectedValueOnce(new Error('The database is busy'));
  const stop = query.subscribe(() => {});
  await vi.advanceTimersByTimeAsync(2000);
  expect(query.getResult().error).toBeDefined();
  stop();
  await vi.advanceTimersByTimeAsync(2000);
  // The error has to go, since `useLiveSuspenseQuery` throws whatever error it finds when there
  // are no rows, and a retried screen would fail at once.
  expect(query.getResult()).toEqual({ data: undefined, isLoading: true, error: undefined });
  query.subscribe(() => {});
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getResult().data).toEqual([{ name: 'رنا' }]);
  vi.useRealTimers();
});

/**
 * Kept outside the component, so that it stays the same function from render to render, as
 * `useLiveQuery` asks.
 */
const buildFirstMemberQuery = createBuildMembersQuery('clinic');

function FirstMember({ isAsked }: { isAsked: boolean }) {
  const { data, isLoading } = useLiveQuery(isAsked ? buildFirstMemberQuery : skipToken);
  return <p>{isLoading ? '…' : (data?.[0]?.name ?? 'nobody')}</p>;
}

it('leaves a covered screen as it is, and brings it up to date when it is seen again', async () => {
  const watchers = new Set<() => void>();
  const watch = async (
    _sql: string,
    _parameters: unknown,
    { onResult }: { onResult: () => void },
    { signal }: { signal: AbortSignal },
  ) => {
    // Keeps the callback until its signal is aborted, so `change` reaches only the queries that
    // are still being watched.
    watchers.add(onResult);
    signal.addEventListener('abort', () => watchers.delete(onResult));
    onResult();
  };
  const change = (name: string) => {
    execute.mockResolvedValue([{ name }]);
    for (const onResult of watchers) onResult();
  };
  const draw = (isAsked = true) => (
    <SystemProvider>
      <FirstMember isAsked={isAsked} />
    </SystemProvider>
  );
  system$.set(ObservableHint.opaque({ dialect: 'sqlite3', watch } as unknown as PowerSyncSystem));
  execute.mockResolvedValue([{ name: 'رنا' }]);
  const { rerender } = render(draw(false));
  // A skipped query has no rows but is not loading either, hence the name for nobody and not the
  // dots.
  expect(screen.getByText('nobody')).toBeTruthy();
  rerender(draw());
  expect(screen.getByText('…')).toBeTruthy();
  await screen.findByText('رنا');

  // The flag is a plain object that React does not follow, so it takes effect only with the next
  // `rerender`. The hook then gives up its subscription, but goes on reading the rows that the
  // query holds.
  screenInFront.isFocused = false;
  rerender(draw());
  await act(async () => change('منى'));
  expect(screen.getByText('رنا')).toBeTruthy();

  screenInFront.isFocused = true;
  rerender(draw());
  await screen.findByText('منى');
});

const buildNextQuery = createBuildMembersQuery('next');
/**
 * The list is a dependency of the prefetching effect; an array made during rendering would start
 * that effect again each time.
 */
const nextBuilds = [buildNextQuery];

function NextMembers({ isShown }: { isShown: boolean }) {
  usePrefetchLiveQueries(nextBuilds);
  const { data } = useLiveQuery(isShown ? buildNextQuery : skipToken);
  return <p>{data?.[0]?.name ?? 'nobody'}</p>;
}

it('shows prefetched rows at once', async () => {
  system$.set(ObservableHint.opaque({ dialect: 'sqlite3', watch: async () => {} } as unknown as PowerSyncSystem));
  execute.mockResolvedValue([{ name: 'سامي' }]);
  const draw = (isShown: boolean) => (
    <SystemProvider>
      <NextMembers isShown={isShown} />
    </SystemProvider>
  );
  const { rerender } = render(draw(false));
  // Gives the prefetch time to finish before the rows are asked for.
  await act(async () => {});
  expect(screen.getByText('nobody')).toBeTruthy();
  rerender(draw(true));
  // `getByText` does not wait, so the rows must be there in the very first render that asks for
  // them.
  expect(screen.getByText('سامي')).toBeTruthy();
});

const drawn = vi.fn();

function Progress() {
  // Reading a field through the status proxy is what registers it. `pendingUploadCount` is never
  // read here, so a change to it alone must not draw.
  const { isFirstSyncCompleted, prioritySyncCompletion } = useSystemStatus();
  drawn(isFirstSyncCompleted, prioritySyncCompletion[1]);
  return null;
}

it('renders a component again only when a part of the status changes that it reads', async () => {
  let status = { isFirstSyncCompleted: false, pendingUploadCount: 0, prioritySyncCompletion: { 1: false } };
  let report = (_status: typeof status) => {};
  const listenToStatusChange = (listener: typeof report) => {
    report = listener;
    listener(status);
  };
  const system = { currentStatus: status, listenToStatusChange };
  system$.set(ObservableHint.opaque(system as unknown as PowerSyncSystem));
  render(
    <SystemProvider>
      <Progress />
    </SystemProvider>,
  );
  const change = (part: Partial<typeof status>) => {
    // The copy has the same contents but a new identity. The hook must keep the old object where
    // the contents are equal, or every report would look like a change of this field.
    status = { ...status, prioritySyncCompletion: { ...status.prioritySyncCompletion }, ...part };
    act(() => report(status));
  };
  drawn.mockClear();
  change({ pendingUploadCount: 1 });
  expect(drawn.mock.calls).toEqual([]);
  change({ prioritySyncCompletion: { 1: true } });
  change({ isFirstSyncCompleted: true, pendingUploadCount: 0 });
  // Three reports lead to two renders: the upload count draws nothing, then the priority and the
  // first sync draw once each.
  expect(drawn.mock.calls).toEqual([
    [false, true],
    [true, true],
  ]);
});
