import { makeMutex } from '@quorvelane/domain/makeMutex';
import { type InfiniteData, keepPreviousData, useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { isDatabaseClosed } from '#/library/data/isDatabaseClosed';
import { createLogger } from '#/library/logging/createLogger';
import { createPageReader, type LoadPage, type Page } from './createPageReader';
import { keepUnchanged } from './keepUnchanged';

type Options<Item, Meta, Cursor> = {
  pageSize: number;
  load: LoadPage<Item, Meta, Cursor>;
  /** Which list it is; another key starts another list. */
  key: readonly unknown[];
  /** Read from this device: pages of any size are cheap, and a failure is not cured by trying again. */
  isLocal?: boolean;
  /**
   * Returns all loaded rows in their current state, as one page, without reading each of them. The caller has to call
   * `refetch` whenever the list is seen again.
   */
  update?: (loaded: Page<Item, Meta, Cursor>) => Promise<Page<Item, Meta, Cursor>>;
};

const logger = createLogger('lists');

/** A list that is loaded page by page, and kept while its screen is away. */
export const usePagination = <Item, Meta = undefined, Cursor = number>({
  pageSize,
  load,
  key,
  isLocal = false,
  update,
}: Options<Item, Meta, Cursor>) => {
  type Pages = InfiniteData<Page<Item, Meta, Cursor>, Cursor>;
  const client = useQueryClient();
  const queryKey = ['pagination', pageSize, ...key];
  const readPage = createPageReader(load as unknown as LoadPage<Item, Meta>, pageSize);
  const query = useInfiniteQuery({
    queryKey,
    queryFn: ({ pageParam, signal }): Promise<Page<Item, Meta, Cursor>> => {
      if (!isLocal || update) return load({ cursor: pageParam as Cursor, pageSize, signal });
      const known = client.getQueryData<{ pageParams: number[] }>(queryKey);
      return readPage(pageParam as number, known?.pageParams ?? [], signal) as never;
    },
    initialPageParam: 0 as Cursor,
    getNextPageParam: ({ nextCursor }) => nextCursor,
    placeholderData: keepPreviousData,
    networkMode: 'always',
    structuralSharing: (before, now) => keepUnchanged(before as never, now as never) as never,
    // Cached rows may have changed since: nothing watched them.
    ...(isLocal && { retry: false, refetchOnWindowFocus: false, staleTime: update ? Number.POSITIVE_INFINITY : 0 }),
  });
  const { data, error, isPlaceholderData, refetch: fetchAgain, fetchNextPage: fetchNext } = query;
  useEffect(() => {
    if (error) logger.error('A list was not loaded', error);
  }, [error]);
  const pages = data?.pages;
  const hasNextPage = query.hasNextPage && !isPlaceholderData;
  const isLoading = query.isLoading || query.isFetchingNextPage || isPlaceholderData;

  /**
   * One request at a time: a page that is being fetched would restore what an update has replaced, and the other way
   * round.
   */
  const [inTurn] = useState(makeMutex);

  const pageCount = pages?.length;
  const fetchNextPage = useCallback(async () => {
    if (!hasNextPage) return;
    await inTurn(async () => {
      const { data: after, hasNextPage: hasMore } = await fetchNext({ cancelRefetch: false });
      // A reload that was already running has replaced the request.
      if (hasMore && after?.pages.length === pageCount) await fetchNext({ cancelRefetch: false });
    });
  }, [hasNextPage, fetchNext, pageCount, inTurn]);

  const [isUpdating, setIsUpdating] = useState(false);
  const latest = useRef({ update, queryKey });
  latest.current = { update, queryKey };
  const refetch = useCallback(
    () =>
      inTurn(async () => {
        const { update: read, queryKey: shownKey } = latest.current;
        const loaded = client.getQueryData<Pages>(shownKey);
        const [first] = loaded?.pages ?? [];
        if (!read || !loaded || !first) return void (await fetchAgain());
        setIsUpdating(true);
        try {
          const items = loaded.pages.flatMap((page) => page.items);
          const page = await read({ ...first, items, nextCursor: loaded.pages.at(-1)?.nextCursor });
          client.setQueryData<Pages>(shownKey, { pages: [page], pageParams: loaded.pageParams.slice(0, 1) });
        } catch (failure) {
          if (!isDatabaseClosed(failure)) logger.error('A list was not brought up to date', failure);
        } finally {
          setIsUpdating(false);
        }
      }),
    [inTurn, client, fetchAgain],
  );
  const isFetching = query.isFetching || isUpdating;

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
