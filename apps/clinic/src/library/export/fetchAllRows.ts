import { throwIfAborted } from '#/utils/inSteps';
import type { BuildFilteredQuery, BuildListQuery, QuerySystem } from '../lists/paging/ListQuery';
import { searchTermsOf, whereFound } from '../lists/paging/whereFound';

type Request<Build> = QuerySystem & {
  buildQuery: Build;
  filterText?: string | null;
  signal?: AbortSignal;
};

/** Every row of a list that is searched by its own query, not only the pages on the screen. */
export const fetchAllDatabaseListRows = async <Row>({
  buildQuery,
  filterText,
  signal,
  db,
  dialect,
  dbHelpers,
}: Request<BuildFilteredQuery<Row>>): Promise<Row[]> => {
  throwIfAborted(signal);
  const rows = await buildQuery(db, dialect, dbHelpers, filterText ?? '')?.execute();
  throwIfAborted(signal);
  return rows ?? [];
};

/** Every row of a searched table that the list would show, in the list's order. */
export const fetchAllPaginatedSearchTableRows = async <Row>({
  table,
  country,
  buildQuery,
  filterText,
  signal,
  db,
  dialect,
  dbHelpers,
}: Request<BuildListQuery<Row>> & { table: string; country?: string | null }): Promise<Row[]> => {
  throwIfAborted(signal);
  const terms = searchTermsOf(filterText, country);
  const rows = await whereFound(buildQuery(db, dialect, dbHelpers), table, terms).execute();
  throwIfAborted(signal);
  return rows;
};
