import { createCollection, type LoadSubsetOptions } from '@tanstack/db';
import { queryCollectionOptions } from '@tanstack/query-db-collection';
import type { QueryClient } from '@tanstack/react-query';
import { isRetryableSupportError } from '../client/SupportError';

type Filter = LoadSubsetOptions['where'];

const MAX_RETRIES = 3;

/** The text that the subset's filter wants a field to equal; null where it has no such condition. */
export const readEqFilter = ({ where }: Pick<LoadSubsetOptions, 'where'>, field: string): string | null => {
  const find = (filter: Filter): string | null => {
    if (filter?.type !== 'func') return null;
    const [tested, wanted] = filter.args;
    if (filter.name === 'eq' && tested?.type === 'ref' && wanted?.type === 'val') {
      return tested.path.at(-1) === field && typeof wanted.value === 'string' ? wanted.value : null;
    }
    for (const part of filter.args) {
      const found = find(part);
      if (found !== null) return found;
    }
    return null;
  };
  return find(where);
};

type Options<Row> = {
  id: string;
  /** The query key of a subset. */
  queryKey: (subset: LoadSubsetOptions) => readonly string[];
  queryClient: QueryClient;
  load: (subset: LoadSubsetOptions, signal: AbortSignal) => Promise<Row[]>;
  enabled: boolean;
  staleTime?: number;
};

/**
 * A collection whose rows are loaded once they are watched. Don't write to it optimistically, by the library's `insert`
 * or `update`: while such a write is pending, rows that arrive from elsewhere aren't shown, in any conversation.
 */
export const createSupportCollection = <Row extends { id: string }>({
  id,
  queryKey,
  queryClient,
  load,
  enabled,
  staleTime,
}: Options<Row>) =>
  createCollection(
    queryCollectionOptions({
      id,
      queryKey,
      queryClient,
      queryFn: ({ meta, signal }): Promise<Row[]> => load((meta?.loadSubsetOptions ?? {}) as LoadSubsetOptions, signal),
      getKey: (row: Row) => row.id,
      syncMode: 'on-demand',
      enabled,
      staleTime,
      retry: (failures, error) => isRetryableSupportError(error) && failures < MAX_RETRIES,
    }),
  );

export type SupportCollection<Row extends { id: string }> = ReturnType<typeof createSupportCollection<Row>>;
