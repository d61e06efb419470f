/*
 * Looks up the row's patient, then deletes the row under the check of keepCreditCovered, in one
 * database transaction so that a refusal undoes the deletion.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { deleteTransactions } from '#/records/money/deleteTransactions';
import { keepCreditCovered } from './keepCreditCovered';

/**
 * Exported because deletePayment refuses with the same message.
 */
export const CREDIT_SPENT_DELETE_ERROR =
  'تعذّر حذف الدفعة: سيصبح رصيد المريض سالبًا في إحدى العملات لأنّ الرصيد مُستخدَم على معالجات';

/** Deletes a row of `transactions`. It throws instead if the patient's credit would become negative. */
export const deleteTransaction = async (
  db: Kysely<ClinicDatabase>,
  { transactionId, isCreditKnown }: { transactionId: string; isCreditKnown: boolean },
): Promise<void> => {
  await db.transaction().execute(async (transaction) => {
    // Read before the deletion, while the row still names its patient. If there is no such row,
    // the balance check is skipped.
    const stored = await transaction
      .selectFrom('transactions')
      .select('patient_profile_id')
      .where('id', '=', transactionId)
      .executeTakeFirst();
    const covered = { patientId: stored?.patient_profile_id, isCreditKnown, refusal: CREDIT_SPENT_DELETE_ERROR };
    await keepCreditCovered(transaction, covered, () => deleteTransactions(transaction, [transactionId]));
  });
};
