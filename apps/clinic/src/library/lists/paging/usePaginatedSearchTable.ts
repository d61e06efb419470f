import { cleanSearchTerm } from '@quorvelane/domain/arabic';
import { ftsSourceTable, getFtsIndexes } from '@quorvelane/domain/ftsTables';
import { makeMutex } from '@quorvelane/domain/makeMutex';
import type { ClinicDatabase, TableName } from '@quorvelane/domain/tables';
import { useIsFocused } from 'expo-router';
import { useEffect, useMemo, useRef, useState } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { throwIfAborted } from '#/utils/inSteps';
import { pause } from '#/utils/pause';
import type { Page, PageRequest } from './createPageReader';
import type { BuildListQuery } from './ListQuery';
import { countOf, type Highlights, loadSearchTablePage, type SearchTableMeta } from './loadSearchTablePage';
import type { PageCursor } from './PageCursor';
import { useComingRows } from './rowsInSight';
import { updateRows } from './updateRows';
import { useFilteredCount } from './useFilteredCount';
import { usePagination } from './usePagination';
import { useReload } from './useReload';
import { useWatchQuery } from './useWatchQuery';
import { searchTermsOf } from './whereFound';

const PAGE_SIZE = 70;
/**
 * How long a single letter waits for the next one. It is found nearly everywhere, so its search takes the longest, and
 * the word that somebody types would wait for it.
 */
const FIRST_LETTER_MS = 200;
/** A constant, since a new object would render every row again with each page. */
const NO_HIGHLIGHTS: Highlights = {};

type Options<Row> = {
  table: TableName;
  /** What somebody typed, as it is. */
  filterText?: string;
  /** The clinic's country, for phone numbers typed as they are dialled there. */
  country?: string | null;
  /** What else the query depends on. */
  keys?: readonly unknown[];
  buildQuery?: BuildListQuery<Row>;
  /** The query searches by itself, for example because it looks beyond the table's own texts. */
  hasOwnSearch?: boolean;
  /**
   * All tables that any of its queries reads. Without it they are found by compiling the query for each new filter: for
   * a large one that takes as long as running it, and the list is loaded twice.
   */
  watchedTables?: readonly TableName[];
  pageSize?: number;
  /** The name under which the list's queries are timed, as in "patients:list". */
  name?: string;
  /** Counts the rows too, which costs as much as reading them all. */
  withFilteredCount?: boolean;
};

const everyRowOf =
  <Row>(table: TableName): BuildListQuery<Row> =>
  (db) =>
    db.selectFrom(table).selectAll() as unknown as ReturnType<BuildListQuery<Row>>;

/** Never run: it only names the tables to watch. */
const readingAllOf = (tables: readonly TableName[]) =>
  tables.length > 0 ? ([`SELECT 1 FROM ${tables.join(', ')}`, []] as const) : null;

/** The tables from which the search index is filled. */
const searchedTablesOf = (table: TableName) => [...new Set(getFtsIndexes(table).map(ftsSourceTable))];

/**
 * A table of the clinic as a long list: searched, read a page at a time, and kept up to date while it is seen.
 *
 *     const { items, fetchNextPage } = usePaginatedSearchTable({ table: 'patient_profiles', filterText, buildQuery, keys });
 */
export const usePaginatedSearchTable = <Row extends { id: string } = ClinicDatabase[TableName] & { id: string }>({
  table,
  filterText = '',
  country,
  keys = [],
  buildQuery = everyRowOf<Row>(table),
  hasOwnSearch = false,
  watchedTables,
  pageSize = PAGE_SIZE,
  name,
  withFilteredCount = false,
}: Options<Row>) => {
  const system = useSystem();
  const isFocused = useIsFocused();
  const terms = hasOwnSearch ? [] : searchTermsOf(filterText, country);
  const isSearching = terms.length > 0;
  const key = ['searchTable', table, hasOwnSearch ? cleanSearchTerm(filterText) : terms.join(' '), ...keys];

  const [inTurn] = useState(makeMutex);
  /** Rows that were out of sight at the last change. */
  const outdated = useRef(new Set<string>());
  /** Whether something has changed since the last update: rows that were being read then may be outdated, too. */
  const hasChanged = useRef(false);
  const loadPage = (request: PageRequest<PageCursor<Row>>) =>
    loadSearchTablePage(system, { table, terms, buildQuery, name, withFilteredCount }, request);
  const update = async (loaded: Page<Row, SearchTableMeta, PageCursor<Row>>) => {
    const query = buildQuery(system.db, system.dialect, system.dbHelpers);
    if (hasChanged.current) for (const { id } of loaded.items) outdated.current.add(id);
    hasChanged.current = false;
    const page = await updateRows({ query, table, loaded, outdated: outdated.current });
    const { items: rows, nextCursor } = page;
    const counted = withFilteredCount && { filteredCount: countOf(system, query, rows, nextCursor, name) };
    return { ...page, meta: { highlights: NO_HIGHLIGHTS, ...counted } };
  };
  const { items, pages, isFetching, isOutdated, refetch, ...list } = usePagination<
    Row,
    SearchTableMeta,
    PageCursor<Row>
  >({
    key,
    pageSize,
    isLocal: true,
    update: isSearching ? undefined : update,
    // Not debounced, but for the first letter: letters typed while the database is busy wait, and only the last of them
    // is searched for.
    load: async (request) => {
      if (request.cursor === 0 && cleanSearchTerm(filterText).length === 1) await pause(FIRST_LETTER_MS);
      return inTurn(async () => {
        throwIfAborted(request.signal);
        return loadPage(request);
      });
    },
  });

  const serializedKey = JSON.stringify(key);
  const shown = useRef({ serializedKey, searchTerm: filterText });
  if (!isOutdated && shown.current.serializedKey !== serializedKey) {
    shown.current = { serializedKey, searchTerm: filterText };
  }

  const reload = useReload({ isFetching, refetch });
  const onResult = (isChange = false) => {
    hasChanged.current ||= isChange;
    for (const { id } of items) outdated.current.add(id);
    reload();
  };
  // Cached rows may be outdated: nothing watched them meanwhile.
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever another list is shown
  useEffect(() => {
    if (!isFetching) onResult();
  }, [serializedKey]);
  useComingRows((id) => {
    if (outdated.current.has(id)) reload();
  });
  // Watched even before anybody searches: starting a watch reloads the list, which would happen just when the first
  // letter is typed.
  const searchedTables = searchedTablesOf(table);
  useWatchQuery({
    onResult,
    buildQuery: watchedTables
      ? readingAllOf([...new Set([...watchedTables, ...searchedTables])])
      : (db) => buildQuery(db, system.dialect, system.dbHelpers),
    isEnabled: isFocused,
  });
  // Not with `watchedTables`, which are watched above: with two watches, a single change could load the list twice.
  useWatchQuery({ onResult, buildQuery: readingAllOf(searchedTables), isEnabled: isFocused && !watchedTables });

  return {
    ...list,
    items,
    reload,
    highlights: useMemo<Highlights>(
      () => (isSearching ? Object.assign({}, ...pages.map((meta) => meta?.highlights)) : NO_HIGHLIGHTS),
      [isSearching, pages],
    ),
    filteredCount: useFilteredCount(shown.current.serializedKey, pages[0]?.filteredCount),
    /** Belongs to the returned items, which for a moment may still be those of the previous search. */
    ...shown.current,
  };
};
