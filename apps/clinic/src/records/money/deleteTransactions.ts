import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** Deletes rows of `transactions` with their amounts in other currencies. Call it within a database transaction. */
export const deleteTransactions = async (tx: Kysely<ClinicDatabase>, ids: readonly string[]): Promise<void> => {
  if (ids.length === 0) return;
  await tx.deleteFrom('transaction_other_currency_amounts').where('transaction_id', 'in', ids).execute();
  await tx.deleteFrom('transactions').where('id', 'in', ids).execute();
};
