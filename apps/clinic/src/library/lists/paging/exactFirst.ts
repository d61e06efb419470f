import { type RawBuilder, sql } from 'kysely';
import type { Bounds, ListQuery } from './ListQuery';

type Stretch<Row> = Bounds<Row> & { limit?: number; offset?: number };

const stretchOf = <Row>(part: ListQuery<Row>, { limit, offset, ...bounds }: Stretch<Row>) => {
  const within = part.between?.(bounds) ?? part;
  if (limit === undefined) return within;
  return offset === undefined ? within.limit(limit) : within.limit(limit).offset(offset);
};

const lengthOf = async (part: ListQuery<unknown>) =>
  (await part.clearOrderBy().clearSelect().select(sql.lit(1).as('row')).execute()).length;

/** Says of a row that a page may end with in which part the next page begins. */
type Marked = { isExact?: boolean };
const isExactRow = (row: unknown) => (row as Marked | undefined)?.isExact === true;

/**
 * A searched list with the rows on top that are just what was typed, and all others below them, both in the list's own
 * order. The two parts are read one after the other: to sort by the condition, SQLite would have to read every row.
 */
export const exactFirst = <Row>(
  list: ListQuery<Row>,
  isExact: RawBuilder<boolean>,
  stretch?: Stretch<Row>,
): ListQuery<Row> => {
  const exact = list.where(isExact);
  // Of a row without a patient, the condition is null.
  const others = () => list.where(sql`(${isExact}) is not true`);

  const readBetween = async ({ limit, after, upTo }: Stretch<Row>) => {
    const isWithinExact = isExactRow(upTo);
    const first =
      after && !isExactRow(after)
        ? []
        : await stretchOf(exact, { limit, after, upTo: isWithinExact ? upTo : undefined }).execute();
    const marked = first.map((row) => ({ ...row, isExact: true }));
    if (isWithinExact || first.length >= (limit ?? Number.POSITIVE_INFINITY)) return marked;
    const rest = { limit: limit && limit - first.length, after: isExactRow(after) ? undefined : after, upTo };
    return [...marked, ...(await stretchOf(others(), rest).execute())];
  };

  const readFrom = async ({ limit, offset = 0 }: Stretch<Row>) => {
    const first = await stretchOf(exact, { limit, offset }).execute();
    if (first.length === limit) return first;
    const above = first.length > 0 || offset === 0 ? offset + first.length : await lengthOf(exact);
    const rest = { limit: limit && limit - first.length, offset: Math.max(0, offset - above) };
    return [...first, ...(await stretchOf(others(), rest).execute())];
  };

  return {
    limit: (limit) => exactFirst(list, isExact, { ...stretch, limit }),
    offset: (offset) => exactFirst(list, isExact, { ...stretch, offset }),
    where: (condition) => exactFirst(list.where(condition), isExact, stretch),
    ...(list.between && { between: (bounds) => exactFirst(list, isExact, { ...stretch, ...bounds }) }),
    clearOrderBy: () => list.clearOrderBy(),
    clearSelect: () => list.clearSelect(),
    select: (selection) => list.select(selection),
    toOperationNode: () => list.toOperationNode(),
    compile: () => list.compile(),
    execute: () => (list.between ? readBetween : readFrom)(stretch ?? {}),
    ...(!stretch && { parts: () => [exact, others()] }),
  };
};
