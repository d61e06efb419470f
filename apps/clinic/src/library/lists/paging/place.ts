import type { ListQuery } from './ListQuery';

/** The cursor of a page: an offset, or the last row as it was when it was read (keyset pagination). */
export type PageCursor<Row> = number | Row;

export const rowsBehind = <Row>(query: ListQuery<Row>, place: PageCursor<Row>): ListQuery<Row> =>
  typeof place === 'number' ? query.offset(place) : (query.between?.({ after: place }) ?? query);

/** Undefined at the end of the list. */
export const placeBehind = <Row>(
  query: ListQuery<Row>,
  rows: readonly Row[],
  { limit, offset = 0 }: { limit: number; offset?: number },
): PageCursor<Row> | undefined => {
  if (rows.length < limit) return undefined;
  return query.between ? rows.at(-1) : offset + limit;
};
