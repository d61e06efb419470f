import { keepPreviousData, useInfiniteQuery } from '@tanstack/react-query';
import { useCallback, useEffect, useMemo } from 'react';
import { createLogger } from '../../logging/createLogger';
import { createPageReader, type LoadPage } from './createPageReader';

type Options<Item, Meta> = {
  pageSize: number;
  load: LoadPage<Item, Meta>;
  /** Says which list it is; another key starts another list. */
  key: readonly unknown[];
  /** Read from this device: pages of any size are cheap, and a failure is not cured by trying again. */
  isLocal?: boolean;
};

const logger = createLogger('lists');

/** A list that is loaded page by page, and kept while its screen is away. */
export const usePagination = <Item, Meta = undefined>({
  pageSize,
  load,
  key,
  isLocal = false,
}: Options<Item, Meta>) => {
  const readPage = createPageReader(load, pageSize);
  const query = useInfiniteQuery({
    queryKey: ['pagination', pageSize, ...key],
    queryFn: ({ pageParam, queryKey, client, signal }) => {
      if (!isLocal) return load({ cursor: pageParam, pageSize, signal });
      const known = client.getQueryData<{ pageParams: number[] }>(queryKey);
      return readPage(pageParam, known?.pageParams ?? [], signal);
    },
    initialPageParam: 0,
    getNextPageParam: ({ nextCursor, totalCount }) => (nextCursor > totalCount ? undefined : nextCursor),
    placeholderData: keepPreviousData,
    networkMode: 'always',
    // What is shown again from before may have changed since: nobody watched it.
    ...(isLocal && { retry: false, refetchOnWindowFocus: false, staleTime: 0 }),
  });
  const { data, error, isFetching, isPlaceholderData, refetch } = query;
  useEffect(() => {
    if (error) logger.error('A list was not loaded', error);
  }, [error]);
  const pages = data?.pages;
  const hasNextPage = query.hasNextPage && !isPlaceholderData;
  const isLoading = query.isLoading || query.isFetchingNextPage || isPlaceholderData;

  const { fetchNextPage: fetchNext } = query;
  const pageCount = pages?.length;
  const fetchNextPage = useCallback(async () => {
    if (!hasNextPage) return;
    const { data: after, hasNextPage: hasMore } = await fetchNext({ cancelRefetch: false });
    // A reload that was under way has taken the request's place.
    if (hasMore && after?.pages.length === pageCount) await fetchNext({ cancelRefetch: false });
  }, [hasNextPage, fetchNext, pageCount]);

  return {
    items: useMemo(() => pages?.flatMap(({ items }) => items) ?? [], [pages]),
    pages: useMemo(() => pages?.map(({ meta }) => meta) ?? [], [pages]),
    hasNextPage,
    isLoading,
    isRefreshing: isFetching && !isLoading,
    isFetching,
    /** The items are those of the former key. */
    isOutdated: isPlaceholderData,
    error,
    fetchNextPage,
    refetch,
  };
};
