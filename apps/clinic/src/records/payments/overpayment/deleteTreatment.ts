import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, Transaction } from 'kysely';
import { deleteTransactions } from '#/records/money/deleteTransactions';
import { assertTreatmentsOfPatient } from '../assertTreatmentsOfPatient';
import {
  type CreditCall,
  type CreditConversion,
  type CreditOwner,
  consumePaymentsIntoCredit,
  nothingConverted,
  readSettledPayments,
} from './consumePaymentsIntoCredit';

export const deletedTreatmentCreditNote = (treatmentLabel: string) =>
  `تم حذف المعالجة "${treatmentLabel}" ونقل المبالغ المدفوعة منها إلى رصيد المريض`;

/** The server deletes all other rows that belong to the treatment, and the sync then removes them here. */
const deleteWithMoney = async (tx: Transaction<ClinicDatabase>, treatmentId: string) => {
  const rows = await tx.selectFrom('transactions').select('id').where('treatment_id', '=', treatmentId).execute();
  await deleteTransactions(
    tx,
    rows.map(({ id }) => id),
  );
  // Deleted here already: until the next sync, the clinic would seem to owe the lab for them.
  await tx.deleteFrom('lab_work_items').where('treatment_id', '=', treatmentId).execute();
  await tx.deleteFrom('treatments').where('id', '=', treatmentId).execute();
};

/** Deletes a treatment, and with it whatever was paid and spent for it. */
export const deleteTreatmentWithPayments = (db: Kysely<ClinicDatabase>, { treatmentId }: { treatmentId: string }) =>
  db.transaction().execute((tx) => deleteWithMoney(tx, treatmentId));

type Options = CreditOwner & { treatmentId: string; treatmentLabel: string; now?: Date };

/** Deletes a treatment, after what the patient paid for it has become their credit. */
export const deleteTreatmentAndCreditPayments = async (
  db: Kysely<ClinicDatabase>,
  { treatmentId, treatmentLabel, now = new Date(), ...owner }: Options,
): Promise<CreditConversion> => {
  const call: CreditCall = { ...owner, nowIso: now.toISOString(), result: nothingConverted() };
  await db.transaction().execute(async (tx) => {
    await assertTreatmentsOfPatient(tx, owner.patientProfileId, [treatmentId]);
    const payments = await readSettledPayments(tx, treatmentId);
    await consumePaymentsIntoCredit(
      tx,
      { payments, target: 'all', notes: deletedTreatmentCreditNote(treatmentLabel) },
      call,
    );
    await deleteWithMoney(tx, treatmentId);
  });
  return call.result;
};
