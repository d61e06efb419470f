import { eq } from '@tanstack/db';
import type { QueryClient } from '@tanstack/react-query';
import { isSameContent } from '#/utils/isSameContent';
import type { SupportCollection } from './createSupportCollection';

export type WatchedRows<Row> = {
  rows: readonly Row[];
  isLoading: boolean;
  /** Whether loading failed: that there are no rows then means nothing. */
  hasFailed: boolean;
};

export type RowsWatcher<Row> = { subscribe: (listener: () => void) => () => void; get: () => WatchedRows<Row> };

type Options<Row> = {
  queryClient: QueryClient;
  /** The query key of the rows. */
  queryKey: readonly string[];
  /** Only rows whose field has this value. */
  where?: { field: keyof Row; value: string };
  order: (one: Row, other: Row) => number;
};

/**
 * The rows of a collection in their order, loaded and followed as long as somebody listens. The library's live queries
 * do the same, and need more than twice the time for a conversation of 2,000 messages.
 */
export const watchRows = <Row extends { id: string }>(
  collection: SupportCollection<Row>,
  { queryClient, queryKey, where, order }: Options<Row>,
): RowsWatcher<Row> => {
  const cache = queryClient.getQueryCache();
  const listeners = new Set<() => void>();
  const rows = new Map<string, Row>();
  const cached = queryClient.getQueryData<Row[]>(queryKey);
  let watched: WatchedRows<Row> = {
    rows: [...(cached ?? [])].sort(order),
    isLoading: cached === undefined,
    hasFailed: false,
  };

  const publish = (next: readonly Row[]) => {
    const { status = 'pending', fetchStatus = 'fetching' } = queryClient.getQueryState(queryKey) ?? {};
    const isPaused = fetchStatus === 'paused';
    const isLoading = status === 'pending' && !isPaused;
    const hasFailed = next.length === 0 && status !== 'success' && !isLoading;
    if (next === watched.rows && isLoading === watched.isLoading && hasFailed === watched.hasFailed) return;
    watched = { rows: next, isLoading, hasFailed };
    for (const listener of listeners) listener();
  };

  const start = () => {
    rows.clear();
    const subscription = collection.subscribeChanges(
      (changes) => {
        for (const { type, key, value } of changes) {
          const id = String(key);
          if (type === 'delete') rows.delete(id);
          else if (type !== 'update' || !isSameContent(rows.get(id), value)) rows.set(id, value as unknown as Row);
        }
        publish([...rows.values()].sort(order));
      },
      { includeInitialState: true, where: where && ((row) => eq(row[where.field as never], where.value)) },
    );
    const unsubscribe = cache.subscribe(({ query }) => {
      if (query === cache.find({ queryKey, exact: true })) publish(watched.rows);
    });
    return () => {
      unsubscribe();
      subscription.unsubscribe();
    };
  };

  let stop = () => {};
  return {
    get: () => watched,
    subscribe: (listener) => {
      listeners.add(listener);
      if (listeners.size === 1) stop = start();
      return () => {
        listeners.delete(listener);
        if (listeners.size === 0) stop();
      };
    },
  };
};
