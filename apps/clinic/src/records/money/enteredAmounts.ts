import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';

/** The money that was handed over for a row of `transactions` whose own amount is in another currency. */
export type EnteredAmount = { currency: string; amount: number };

/** Call it within the database transaction that writes the row. */
export const insertEnteredAmount = async (
  tx: Kysely<ClinicDatabase>,
  transactionId: string,
  entered: EnteredAmount,
  nowIso: string,
): Promise<void> => {
  const row = { ...entered, id: createId(), transaction_id: transactionId, created_at: nowIso, updated_at: nowIso };
  await tx.insertInto('transaction_other_currency_amounts').values(row).execute();
};

/** `insertEnteredAmount` for a row that may have such an amount already. */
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
