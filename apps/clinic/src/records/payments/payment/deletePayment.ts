/*
 * Collects the rows of a payment group, deletes them through keepCreditCovered and then removes
 * the group, all in one database transaction. An error at any step restores everything.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { isOfKind, PATIENT_CREDIT_DEPOSIT_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { deleteTransactions } from '#/records/money/deleteTransactions';
import { CREDIT_SPENT_DELETE_ERROR } from './deleteTransaction';
import { keepCreditCovered } from './keepCreditCovered';

/** Deletes all rows of a payment. It deletes none, and throws, if the patient's credit would become negative. */
export const deletePayment = async (
  db: Kysely<ClinicDatabase>,
  { paymentGroupId, isCreditKnown }: { paymentGroupId: string; isCreditKnown: boolean },
): Promise<void> => {
  await db.transaction().execute(async (transaction) => {
    const rows = await transaction
      .selectFrom('transactions')
      .select(['id', 'kind', 'patient_profile_id'])
      .where('payment_group_id', '=', paymentGroupId)
      .execute();
    // The deposit names the patient whose credit is at stake. Without one, patientId is undefined
    // and keepCreditCovered deletes without comparing balances.
    const deposit = rows.find(({ kind }) => isOfKind(PATIENT_CREDIT_DEPOSIT_KINDS, kind));
    const covered = { patientId: deposit?.patient_profile_id, isCreditKnown, refusal: CREDIT_SPENT_DELETE_ERROR };
    const ids = rows.map(({ id }) => id);
    // All rows go in one write, so the balance is compared once, with the whole payment gone.
    await keepCreditCovered(transaction, covered, () => deleteTransactions(transaction, ids));
    await transaction.deleteFrom('payment_groups').where('id', '=', paymentGroupId).execute();
  });
};
