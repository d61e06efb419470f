/*
 * Reads one payment group's transactions through a live query, latest `paid_at` first and ties
 * settled by `id`, then decodes them into list rows.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { useLiveQuery } from '#/library/data/liveQueries';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { decodeTransactionRow, transactionRows } from './transactionRows';

/** All rows of a payment group, including those that a list's filters hide. */
export const createBuildPaymentRowsQuery = rememberBuilders(
  (paymentGroupId: string) => (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) =>
    transactionRows(db, dbHelpers, true)
      .where('transactions.payment_group_id', '=', paymentGroupId)
      .orderBy('transactions.paid_at', 'desc')
      .orderBy('transactions.id'),
);

export const usePaymentRows = (paymentGroupId: string) => {
  const { data, isLoading, error } = useLiveQuery(createBuildPaymentRowsQuery(paymentGroupId), 'payment:rows');
  // Decoding runs again only when `data` is a new object. While `data` is undefined, `rows` is
  // undefined too, which callers can tell apart from the empty array of a group without
  // transactions.
  return { rows: useMemo(() => data?.map(decodeTransactionRow), [data]), isLoading, error };
};
