import { sql } from 'kysely';
import { isAmong } from '#/library/data/isAmong';
import { type Steps, throwIfAborted } from '#/utils/inSteps';
import { LONG_READ } from '#/utils/longRead';
import type { BuildFilteredQuery, BuildListQuery, ListQuery, QuerySystem } from '../lists/paging/ListQuery';
import { searchTermsOf, whereFound } from '../lists/paging/whereFound';

type Request<Build, Row, Item> = QuerySystem &
  Steps & {
    table: string;
    buildQuery: Build;
    filterText?: string | null;
    toItem?: (row: Row) => Item;
  };

/** Few enough to arrive from the database within a frame or two, even on a slow computer. */
const ROWS_A_READ = 250;

/** The ids of all rows, in their order; undefined for short lists, which are read in one query. */
const readIds = async ({ db }: QuerySystem, list: ListQuery<unknown>) => {
  const ids: string[] = [];
  for (const part of list.parts?.() ?? [list]) {
    if (!part.ids) return undefined;
    // As one text: a row for each would hold up the screen.
    const listed = await db
      .selectFrom(sql<{ id: string }>`(${part.ids})`.as('listed'))
      .select(sql<string>`json_group_array(listed.id)`.as('ids'))
      .modifyFront(sql.raw(LONG_READ))
      .executeTakeFirst();
    for (const id of JSON.parse(listed?.ids ?? '[]') as string[]) ids.push(id);
  }
  return ids;
};

/**
 * Reads a list of any length without blocking the screen, or the queries of others: its ids first, and then some rows
 * at a time. Those that are deleted meanwhile are left out.
 */
const readInSteps = async <Row extends { id: string }, Item>(
  found: ListQuery<Row>,
  /** The list without its search, which would be done again for each step. */
  everyRow: ListQuery<Row>,
  { table, toItem = (row) => row as unknown as Item, signal, onProgress, ...system }: Request<unknown, Row, Item>,
) => {
  const ids = await readIds(system, found);
  throwIfAborted(signal);
  if (!ids) {
    const rows = await found.execute();
    throwIfAborted(signal);
    return rows.map((row) => toItem(row));
  }
  const items: Item[] = [];
  for (let start = 0; start < ids.length; start += ROWS_A_READ) {
    const wanted = ids.slice(start, start + ROWS_A_READ);
    const rows = await everyRow.where(isAmong(`${table}.id`, wanted)).execute();
    throwIfAborted(signal);
    const byId = new Map(rows.map((row) => [row.id, row]));
    for (const id of wanted) {
      const row = byId.get(id);
      if (row) items.push(toItem(row));
    }
    onProgress?.((start + wanted.length) / ids.length);
  }
  return items;
};

/** Every row of a list that is searched by its own query, not only the pages on the screen. */
export const fetchAllDatabaseListRows = async <Row extends { id: string }, Item = Row>(
  request: Request<BuildFilteredQuery<Row>, Row, Item>,
): Promise<Item[]> => {
  const { buildQuery, filterText, db, dialect, dbHelpers, signal } = request;
  throwIfAborted(signal);
  const found = buildQuery(db, dialect, dbHelpers, filterText ?? '');
  const everyRow = filterText ? buildQuery(db, dialect, dbHelpers, '') : found;
  return found ? readInSteps(found, everyRow ?? found, request) : [];
};

/** Every row of a searched table that the list would show, in the list's order. */
export const fetchAllPaginatedSearchTableRows = async <Row extends { id: string }, Item = Row>(
  request: Request<BuildListQuery<Row>, Row, Item> & { country?: string | null },
): Promise<Item[]> => {
  const { table, country, buildQuery, filterText, db, dialect, dbHelpers, signal } = request;
  throwIfAborted(signal);
  const everyRow = buildQuery(db, dialect, dbHelpers);
  return readInSteps(whereFound(everyRow, table, searchTermsOf(filterText, country)), everyRow, request);
};
