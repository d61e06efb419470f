import { cleanSearchTerm } from '@quorvelane/domain/arabic';
import { ftsSourceTable, getFtsIndexes } from '@quorvelane/domain/ftsTables';
import type { ClinicDatabase, TableName } from '@quorvelane/domain/tables';
import { useIsFocused } from 'expo-router';
import { useEffect, useMemo, useRef } from 'react';
import { throwIfAborted } from '../../../utils/inSteps';
import { useSystem } from '../../data/liveQueries';
import type { Page, PageRequest } from './createPageReader';
import type { BuildListQuery } from './ListQuery';
import { countOf, type Highlights, loadSearchTablePage, type SearchTableMeta } from './loadSearchTablePage';
import type { Place } from './place';
import { useComingRows } from './rowsInSight';
import { updateRows } from './updateRows';
import { useFilteredCount } from './useFilteredCount';
import { usePagination } from './usePagination';
import { useReload } from './useReload';
import { useWatchQuery } from './useWatchQuery';
import { searchTermsOf } from './whereFound';

const PAGE_SIZE = 70;
/** Always the same: a new record would have every row drawn again with each page. */
const NO_HIGHLIGHTS: Highlights = {};
const doNothing = () => {};

type Options<Row> = {
  table: TableName;
  /** What somebody typed, as it is. */
  filterText?: string;
  /** The clinic's country, for phone numbers typed as they are dialled there. */
  country?: string | null;
  /** What else the query depends on. */
  keys?: readonly unknown[];
  buildQuery?: BuildListQuery<Row>;
  /** The query finds what was typed by itself, as where more than the table's own texts is searched. */
  hasOwnSearch?: boolean;
  /**
   * All tables that any of its queries reads. Else they are worked out for each new filter anew, which takes a big
   * query as long as its answer, and has the list loaded twice.
   */
  watchedTables?: readonly TableName[];
  pageSize?: number;
  /** Under which the list's queries are timed, as in "patients:list". */
  name?: string;
  /** Counts the rows too, which costs as much as reading them all. */
  withFilteredCount?: boolean;
};

const everyRowOf =
  <Row>(table: TableName): BuildListQuery<Row> =>
  (db) =>
    db.selectFrom(table).selectAll() as unknown as ReturnType<BuildListQuery<Row>>;

/** Only looked at for the tables that it reads. */
const readingAllOf = (tables: readonly TableName[]) =>
  tables.length > 0 ? ([`SELECT 1 FROM ${tables.join(', ')}`, []] as const) : null;

/** The index of a search is kept from these. */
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

  const running = useRef<Promise<void>>(undefined);
  /** Rows that were out of sight at the last change. */
  const outdated = useRef(new Set<string>());
  /** Also those that were just being read may have become outdated. */
  const hasChanged = useRef(false);
  const loadPage = (request: PageRequest<Place<Row>>) =>
    loadSearchTablePage(system, { table, terms, buildQuery, name, withFilteredCount }, request);
  const update = async (loaded: Page<Row, SearchTableMeta, Place<Row>>) => {
    const query = buildQuery(system.db, system.dialect, system.dbHelpers);
    if (hasChanged.current) for (const { id } of loaded.items) outdated.current.add(id);
    hasChanged.current = false;
    const page = await updateRows({ query, table, loaded, outdated: outdated.current });
    const { items: rows, nextCursor } = page;
    const counted = withFilteredCount && { filteredCount: countOf(system, query, rows, nextCursor, name) };
    return { ...page, meta: { highlights: NO_HIGHLIGHTS, ...counted } };
  };
  const { items, pages, isFetching, isOutdated, refetch, ...list } = usePagination<Row, SearchTableMeta, Place<Row>>({
    key,
    pageSize,
    isLocal: true,
    update: isSearching ? undefined : update,
    // Each letter is searched for at once. Those typed while the database is busy with one wait, and only the last runs.
    load: async (request) => {
      await running.current;
      throwIfAborted(request.signal);
      const page = loadPage(request);
      running.current = page.then(doNothing, doNothing);
      return page;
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
  // Rows that are kept from before nobody watched since.
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever another list is shown
  useEffect(() => {
    if (!isFetching) onResult();
  }, [serializedKey]);
  useComingRows((id) => {
    if (outdated.current.has(id)) reload();
  });
  // Also before anybody searches: a new watch has the list loaded again, just when the first letter is typed.
  const searchedTables = searchedTablesOf(table);
  useWatchQuery({
    onResult,
    buildQuery: watchedTables
      ? readingAllOf([...new Set([...watchedTables, ...searchedTables])])
      : (db) => buildQuery(db, system.dialect, system.dbHelpers),
    isEnabled: isFocused,
  });
  // Two watches of one change would have the list loaded twice.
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
    /** Of the items that are given, which for a moment may be those of a former search. */
    ...shown.current,
  };
};
