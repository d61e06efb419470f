/*
 * Runs the calendar search for the typed text and hands out its results page by page. The names of
 * members, chairs and services are loaded first through a live query and turned into an in-memory
 * lookup, which the search needs. Each page then takes two steps: one query finds the matching
 * items, and `readSearchRows` reads the rows to show for them.
 */
import { useMemo } from 'react';
import { useToday } from '#/components/dates/useToday';
import { useLiveQuery, useSystem, useSystemStatus } from '#/library/data/liveQueries';
import type { Page, PageRequest } from '#/library/lists/paging/createPageReader';
import { usePagination } from '#/library/lists/paging/usePagination';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { useOrganization } from '#/library/user/organizationContext';
import { plainDateToDate } from '#/utils/plainDates';
import type { CalendarSearchRow } from './CalendarSearchRow';
import { type FoundItem, findCalendarItems } from './findCalendarItems';
import { readSearchRows } from './readSearchRows';
import { createBuildSearchedNamesQuery, findNamesAmong } from './searchedNames';
import { tellingWords } from './searchedWords';

const PAGE_SIZE = 50;

/** Searches the calendar with each letter. It is not debounced: the query is faster than any useful delay. */
export const useCalendarSearch = (typed: string) => {
  const { db, powersync } = useSystem();
  // Before the first sync has completed, rows and their search index are incomplete.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  const { organizationId } = useOrganization();
  const country = useOrganizationCountry();
  const today = plainDateToDate(useToday()).toISOString();
  const { data: names, error: namesError } = useLiveQuery(
    createBuildSearchedNamesQuery(organizationId),
    'calendar-search:names',
  );
  // Undefined until the names have arrived. `load` then runs no query and returns an empty page.
  const findNames = useMemo(() => names && findNamesAmong(names), [names]);
  const isSearched = tellingWords(typed).length > 0;

  const load = async ({ cursor, pageSize }: PageRequest): Promise<Page<CalendarSearchRow>> => {
    // The cursor is an offset. A full page of 50 from offset 0 leads to offset 50, while 30 items
    // end the list. If the last page happens to be full, one more empty page is read.
    const search = findNames && { typed, organizationId, country, findNames, today };
    const query = search && findCalendarItems(search, { limit: pageSize, offset: cursor });
    const compiled = query?.compile(db);
    // Not by `query.execute`: the driver takes it for a change, and has it wait for the sync.
    const found = (compiled && (await powersync?.getAll<FoundItem>(compiled.sql, [...compiled.parameters]))) ?? [];
    return {
      items: await readSearchRows(db, found),
      nextCursor: found.length === pageSize ? cursor + pageSize : undefined,
    };
  };
  // The key includes whether the names are there, so that the empty page from before they arrived
  // is not kept as the result. Texts without a telling word share one key.
  const { items, isLoading, error, fetchNextPage, refetch } = usePagination({
    key: ['calendar-search', organizationId, today, isSynced, findNames !== undefined, isSearched ? typed.trim() : ''],
    pageSize: PAGE_SIZE,
    isLocal: true,
    load,
  });
  return {
    rows: items,
    isSearched,
    isSynced,
    isLoading: isLoading || !findNames,
    error: error ?? namesError,
    loadMore: fetchNextPage,
    retry: refetch,
  };
};
