/*
 * Numbers the ids as their query hands them over and joins the full rows to these numbers, since a
 * join by itself promises no order.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type SelectQueryBuilder, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { transactionRows } from './transactionRows';

/** The complete rows for the given ids, in the same order. */
export const completedTransactions = (
  db: Kysely<ClinicDatabase>,
  dbHelpers: DbHelpers,
  withCurrencyAmounts: boolean,
  ids: Pick<SelectQueryBuilder<never, never, { id: string }>, 'as'>,
) => {
  const placed = db
    .selectFrom(ids.as('shown'))
    .select(['shown.id', sql<number>`row_number() over ()`.as('place')])
    .as('found');
  // An inner join: an id without a row drops out, and rows that were not asked for never appear.
  return transactionRows(db, dbHelpers, withCurrencyAmounts)
    .innerJoin(placed, 'found.id', 'transactions.id')
    .orderBy('found.place');
};
