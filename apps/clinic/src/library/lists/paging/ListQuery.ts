import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { AliasedRawBuilder, Kysely, OperationNode, RawBuilder } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import type { Executable } from '#/library/data/LiveQuery';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';

/** What paging needs of a query of the query builder, whatever tables it reads. */
export interface ListQuery<Row> extends Executable<Row> {
  limit(count: number): ListQuery<Row>;
  offset(count: number): ListQuery<Row>;
  clearOrderBy(): ListQuery<Row>;
  clearSelect(): ListQuery<unknown>;
  select(selection: AliasedRawBuilder<number, string>): ListQuery<unknown>;
  where(condition: RawBuilder<boolean>): ListQuery<Row>;
  toOperationNode(): OperationNode;
  /** The ids alone, of a list that finds them before it reads the rows. */
  readonly ids?: Executable<{ id: string }>;
  /** The lists that it consists of, one after the other, if it is more than one. */
  parts?(): readonly ListQuery<Row>[];
  /**
   * For keyset pagination: the rows between two others, found by their sort keys and not by an offset. So no row is
   * missing or doubled when others come and go between two pages.
   */
  between?(bounds: Bounds<Row>): ListQuery<Row>;
}

/** The rows as they were when they were read, though they may have moved since. */
export type Bounds<Row> = { after?: Row; upTo?: Row };

export type BuildListQuery<Row> = (
  db: Kysely<ClinicDatabase>,
  dialect: PowerSyncSystem['dialect'],
  dbHelpers: DbHelpers,
) => ListQuery<Row>;

/** Builds the query of a list that searches by itself. Without a query the list is empty. */
export type BuildFilteredQuery<Row> = (
  db: Kysely<ClinicDatabase>,
  dialect: PowerSyncSystem['dialect'],
  dbHelpers: DbHelpers,
  filterText: string,
) => ListQuery<Row> | null | undefined;

/** What a query is built and run with. */
export type QuerySystem = Pick<PowerSyncSystem, 'db' | 'dialect' | 'dbHelpers'>;
