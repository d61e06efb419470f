import type { ListQuery } from './ListQuery';

/** The cursor of a page: an offset, or the last row as it was when it was read (keyset pagination). */
export type PageCursor<Row> = number | Row;

export const rowsAfter = <Row>(query: ListQuery<Row>, cursor: PageCursor<Row>): ListQuery<Row> =>
  typeof cursor === 'number' ? query.offset(cursor) : (query.between?.({ after: cursor }) ?? query);

/** The cursor of the next page, after these rows. Undefined at the end of the list. */
export const cursorAfter = <Row>(
  query: ListQuery<Row>,
  rows: readonly Row[],
  { limit, offset = 0 }: { limit: number; offset?: number },
): PageCursor<Row> | undefined => {
  if (rows.length < limit) return undefined;
  return query.between ? rows.at(-1) : offset + limit;
};
