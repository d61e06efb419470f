import type { AliasedRawBuilder, OperationNode, RawBuilder } from 'kysely';
import type { Executable } from '#/library/data/LiveQuery';
import type { ListQuery } from './ListQuery';

/*
 * A deferred join, for long lists. Paging, sorting, counting and further conditions apply to a small query that selects
 * only ids, and that an index can answer alone. Everything else that a row shows, such as labels, sums or phone
 * numbers, is joined by `complete` to the ids of one page. In a single query SQLite would work that out for every row
 * that it sorts or skips, so a page far down a list of 100,000 rows would take seconds.
 */

/** The query of the ids, sorted. */
type Found<Ids> = Executable<{ id: string }> & {
  limit(count: number): Ids;
  offset(count: number): Ids;
  where(condition: RawBuilder<boolean>): Ids;
  clearOrderBy(): Ids;
  clearSelect(): unknown;
  select(selection: AliasedRawBuilder<number, string>): unknown;
};

export type Completed<Row> = Executable<Row> & { toOperationNode(): OperationNode };

/**
 * A list that can be paged like any query.
 *
 *     completedList(db.selectFrom('labs').select('id').orderBy('name'), (ids) => labsWithTheirWork(db, ids))
 */
export const completedList = <Row, Ids extends Found<Ids>>(
  ids: Ids,
  complete: (ids: Ids) => Completed<Row>,
): ListQuery<Row> => ({
  limit: (count) => completedList(ids.limit(count), complete),
  offset: (count) => completedList(ids.offset(count), complete),
  where: (condition) => completedList(ids.where(condition), complete),
  clearOrderBy: () => completedList(ids.clearOrderBy(), complete),
  clearSelect: () => ids.clearSelect() as ListQuery<unknown>,
  select: (selection) => completedList(ids.select(selection) as Ids, complete),
  toOperationNode: () => complete(ids).toOperationNode(),
  compile: () => complete(ids).compile(),
  execute: () => complete(ids).execute(),
  ids,
});
