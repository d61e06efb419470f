import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';

/** The amount as it was paid, for a transaction that is stored in another currency. */
export type EnteredAmount = { currency: string; amount: number };

/** Stores the amount as it was paid. Call it within the database transaction that writes the row. */
export const insertEnteredAmount = async (
  tx: Kysely<ClinicDatabase>,
  transactionId: string,
  entered: EnteredAmount,
  nowIso: string,
): Promise<void> => {
  const row = { ...entered, id: createId(), transaction_id: transactionId, created_at: nowIso, updated_at: nowIso };
  await tx.insertInto('transaction_other_currency_amounts').values(row).execute();
};

/** Like `insertEnteredAmount`, but replaces an amount that is already stored. */
export const replaceEnteredAmount = async (
  tx: Kysely<ClinicDatabase>,
  transactionId: string,
  entered: EnteredAmount,
  nowIso: string,
): Promise<void> => {
  await tx
    .deleteFrom('transaction_other_currency_amounts')
    .where('transaction_id', '=', transactionId)
    .where('currency', '=', entered.currency)
    .execute();
  await insertEnteredAmount(tx, transactionId, entered, nowIso);
};
