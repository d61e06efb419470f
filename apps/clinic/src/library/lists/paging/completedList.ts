import type { AliasedRawBuilder, OperationNode, RawBuilder } from 'kysely';
import type { Executable } from '../../data/LiveQuery';
import type { ListQuery } from './ListQuery';

/** A query of ids, in their order. */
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
 * A list whose rows are completed only once it is known which of them are shown: far down a list that no index sorts,
 * all that belongs to the rows above would be worked out otherwise.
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
