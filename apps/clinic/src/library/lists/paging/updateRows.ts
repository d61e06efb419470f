import type { TableName } from '@quorvelane/domain/tables';
import { sql } from 'kysely';
import type { Page } from './createPageReader';
import type { ListQuery } from './ListQuery';
import { type Place, placeBehind } from './place';
import { isInSight } from './rowsInSight';

/** By how many a list may grow at once: while a clinic is downloaded, thousands may come between two rows. */
const ROOM = 70;
/** So far around what is in sight rows are read anew with it. */
const MARGIN = 50;

type Options<Row> = {
  query: ListQuery<Row>;
  table: TableName;
  loaded: Page<Row, unknown, Place<Row>>;
  /** Rows that may have changed since they were read; those that are read anew are taken out. */
  outdated: Set<string>;
};

const isNear = (ids: readonly string[]) => {
  const near = new Set<string>();
  ids.forEach((id, index) => {
    if (isInSight(id)) for (const other of ids.slice(Math.max(0, index - MARGIN), index + MARGIN)) near.add(other);
  });
  // A list that doesn't tell what is in sight.
  return near.size > 0 ? near : new Set(ids);
};

/**
 * A list that was loaded some way down, as it is by now: all rows in their order, but of those that it had only what is
 * in sight read anew.
 */
export const updateRows = async <Row extends { id: string }>({ query, table, loaded, outdated }: Options<Row>) => {
  const { items, nextCursor } = loaded;
  const upTo = typeof nextCursor === 'object' ? nextCursor : undefined;
  const limit = typeof nextCursor === 'number' ? nextCursor : items.length + ROOM;
  const stretch = (query.between?.({ upTo }) ?? query).limit(limit);
  const endOf = (rows: readonly Row[]) => placeBehind(query, rows, { limit }) ?? upTo;
  if (!stretch.ids) {
    const rows = await stretch.execute();
    return { items: rows, nextCursor: endOf(rows) };
  }

  const ids = (await stretch.ids.execute()).map(({ id }) => id);
  const known = new Map(items.map((item) => [item.id, item]));
  const near = isNear(ids);
  const wanted = ids.filter((id, index) => !known.has(id) || (outdated.has(id) && near.has(id)) || index === limit - 1);
  if (wanted.length > 0) {
    const isWanted = sql<boolean>`${sql.ref(`${table}.id`)} in (select value from json_each(${JSON.stringify(wanted)}))`;
    for (const row of await query.where(isWanted).execute()) known.set(row.id, row);
    for (const id of wanted) outdated.delete(id);
  }
  const rows = ids.flatMap((id) => known.get(id) ?? []);
  return { items: rows, nextCursor: endOf(rows) };
};
