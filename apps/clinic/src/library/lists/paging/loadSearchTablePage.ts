import { type SearchSystem, searchParts, searchTableHighlight } from '#/library/data/search/searchTables';
import { throwIfAborted } from '#/utils/inSteps';
import { countRows } from './countRows';
import type { Page, PageRequest } from './createPageReader';
import type { BuildListQuery, ListQuery, QuerySystem } from './ListQuery';
import { cursorAfter, type PageCursor, rowsAfter } from './PageCursor';
import { timeListQuery } from './timeListQuery';
import { whereFound } from './whereFound';

/** By row and column: the text with the matches in it marked. */
export type Highlights = Record<string, Record<string, string>>;
export type SearchTableMeta = {
  highlights: Highlights;
  /** A function where counting takes long: it is called only if somebody wants the number. */
  filteredCount?: number | (() => Promise<number>);
};

type Options<Row> = {
  table: string;
  terms: readonly string[];
  buildQuery: BuildListQuery<Row>;
  name?: string;
  withFilteredCount?: boolean;
};

const highlightsOf = async (system: SearchSystem, table: string, terms: readonly string[], ids: string[]) => {
  const highlights: Highlights = {};
  if (ids.length === 0) return highlights;
  for (const part of new Set(terms.flatMap((term) => [term, ...searchParts(term)]))) {
    for (const match of await searchTableHighlight(system, part, table, { ids, limit: null })) {
      highlights[match.id] = { ...match.highlights, ...highlights[match.id] };
    }
  }
  return highlights;
};

/** The number of rows, given the first page: if that is not full, nothing has to be counted. */
export const countOf = <Row>(
  system: QuerySystem,
  query: ListQuery<Row>,
  rows: readonly Row[],
  end: PageCursor<Row> | undefined,
  name?: string,
): SearchTableMeta['filteredCount'] =>
  end === undefined ? rows.length : () => timeListQuery(name && `${name}:count`, () => countRows(system, query));

/** A page of the rows that a search finds, in the query's own order. */
export const loadSearchTablePage = async <Row extends { id: string }>(
  system: QuerySystem & SearchSystem,
  { table, terms, buildQuery, name, withFilteredCount = false }: Options<Row>,
  { cursor, pageSize, signal }: PageRequest<PageCursor<Row>>,
): Promise<Page<Row, SearchTableMeta, PageCursor<Row>>> => {
  const timed = (part: string) => name && `${name}:${part}`;
  const query = whereFound(buildQuery(system.db, system.dialect, system.dbHelpers), table, terms);
  const items = await timeListQuery(timed(terms.length > 0 ? 'search' : 'page'), () =>
    rowsAfter(query, cursor).limit(pageSize).execute(),
  );
  throwIfAborted(signal);
  const ids = items.map(({ id }) => id);
  const highlights = await highlightsOf(system, table, terms, ids);
  throwIfAborted(signal);
  const nextCursor = cursorAfter(query, items, { limit: pageSize, offset: typeof cursor === 'number' ? cursor : 0 });
  return {
    items,
    nextCursor,
    meta: {
      highlights,
      ...(withFilteredCount && cursor === 0 && { filteredCount: countOf(system, query, items, nextCursor, name) }),
    },
  };
};
