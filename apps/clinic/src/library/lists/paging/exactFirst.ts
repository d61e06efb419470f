import { type RawBuilder, sql } from 'kysely';
import type { ListQuery } from './ListQuery';

type Stretch = { limit?: number; offset?: number };

const stretchOf = <Row>(part: ListQuery<Row>, { limit, offset = 0 }: Stretch) =>
  limit === undefined ? part : part.limit(limit).offset(offset);

const lengthOf = async (part: ListQuery<unknown>) =>
  (await part.clearOrderBy().clearSelect().select(sql.lit(1).as('row')).execute()).length;

/**
 * A searched list with the rows on top that are just what was typed, and all others below them, both in the list's own
 * order. The two parts are read one after the other: to sort by the condition, SQLite would have to read every row.
 */
export const exactFirst = <Row>(
  list: ListQuery<Row>,
  isExact: RawBuilder<boolean>,
  { limit, offset = 0 }: Stretch = {},
): ListQuery<Row> => ({
  limit: (count) => exactFirst(list, isExact, { limit: count, offset }),
  offset: (count) => exactFirst(list, isExact, { limit, offset: count }),
  where: (condition) => exactFirst(list.where(condition), isExact, { limit, offset }),
  clearOrderBy: () => list.clearOrderBy(),
  clearSelect: () => list.clearSelect(),
  select: (selection) => list.select(selection),
  toOperationNode: () => list.toOperationNode(),
  compile: () => list.compile(),
  execute: async () => {
    const exact = list.where(isExact);
    const first = await stretchOf(exact, { limit, offset }).execute();
    if (first.length === limit) return first;
    const above = first.length > 0 || offset === 0 ? offset + first.length : await lengthOf(exact);
    const others = stretchOf(list.where(sql`not ${isExact}`), {
      limit: limit && limit - first.length,
      offset: Math.max(0, offset - above),
    });
    return [...first, ...(await others.execute())];
  },
});
