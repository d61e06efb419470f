import type { TableName } from '@quorvelane/domain/tables';
import { isAmong } from '#/library/data/isAmong';
import type { Page } from './createPageReader';
import type { ListQuery } from './ListQuery';
import { cursorAfter, type PageCursor } from './PageCursor';
import { isInSight } from './rowsInSight';

/**
 * By how many rows a list may grow in one update: during a first download, thousands may be inserted between two rows.
 */
const ROOM = 70;
/** How many rows before and after those in sight are read again with them. */
const MARGIN = 50;

type Options<Row> = {
  query: ListQuery<Row>;
  table: TableName;
  loaded: Page<Row, unknown, PageCursor<Row>>;
  /** Rows that may have changed since they were read. Those that are read again are removed from it. */
  outdated: Set<string>;
};

const idsNearSight = (ids: readonly string[]) => {
  const near = new Set<string>();
  ids.forEach((id, index) => {
    if (isInSight(id)) for (const other of ids.slice(Math.max(0, index - MARGIN), index + MARGIN)) near.add(other);
  });
  // In lists whose rows don't call `useInSight`, every row counts as near.
  return near.size > 0 ? near : new Set(ids);
};

/**
 * Brings a list that was scrolled some way down up to date: reads the ids of all its rows in their order, but the
 * contents only of new rows and of those in sight.
 */
export const updateRows = async <Row extends { id: string }>({ query, table, loaded, outdated }: Options<Row>) => {
  const { items, nextCursor } = loaded;
  const upTo = typeof nextCursor === 'object' ? nextCursor : undefined;
  const limit = typeof nextCursor === 'number' ? nextCursor : items.length + ROOM;
  const stretch = (query.between?.({ upTo }) ?? query).limit(limit);
  const endOf = (rows: readonly Row[]) => cursorAfter(query, rows, { limit }) ?? upTo;
  if (!stretch.ids) {
    const rows = await stretch.execute();
    return { items: rows, nextCursor: endOf(rows) };
  }

  const ids = (await stretch.ids.execute()).map(({ id }) => id);
  const known = new Map(items.map((item) => [item.id, item]));
  const near = idsNearSight(ids);
  const wanted = ids.filter((id, index) => !known.has(id) || (outdated.has(id) && near.has(id)) || index === limit - 1);
  if (wanted.length > 0) {
    for (const row of await query.where(isAmong(`${table}.id`, wanted)).execute()) known.set(row.id, row);
    for (const id of wanted) outdated.delete(id);
  }
  const rows = ids.flatMap((id) => known.get(id) ?? []);
  return { items: rows, nextCursor: endOf(rows) };
};
