/*
 * Turns the shares and the deposit into transaction rows and hands them to `insertPayment`. The
 * currency check and the lookup of the patient's clinic come first, outside the transaction; the
 * check that the treatments are the patient's runs inside it, so a failure there stores nothing.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { assertOnePaymentCurrency } from '#/records/money/paymentGroups';
import { walletKindOfId } from '#/records/money/wallets/walletKeys';
import { assertTreatmentsOfPatient } from '../assertTreatmentsOfPatient';
import type { PaymentItem } from '../paymentItem';
import { insertPayment, type PaymentDetails } from './insertPayment';

export type CreditDeposit = { amount: number; currency: string };

type Options = PaymentDetails & {
  /** What each treatment gets. All shares must have the same entered currency. */
  treatmentAmountsById: readonly PaymentItem[];
  patientId: string;
  /** The part that becomes the patient's credit. */
  creditDeposit?: CreditDeposit | null;
};

/**
 * Records a patient's payment for several treatments, and its part that becomes credit, in one database transaction.
 */
export const submitQuickPayment = async (
  db: Kysely<ClinicDatabase>,
  { treatmentAmountsById: items, patientId, creditDeposit = null, ...details }: Options,
) => {
  // A deposit of 0 is dropped here: it gets no row, and its currency does not count in the check
  // below.
  const deposit = creditDeposit && creditDeposit.amount > 0 ? creditDeposit : null;
  assertOnePaymentCurrency([...items, ...(deposit ? [deposit] : [])]);
  // An unknown patient makes this throw before anything is written.
  const { organization_id: clinicId } = await db
    .selectFrom('patient_profiles')
    .select('organization_id')
    .where('id', '=', patientId)
    .executeTakeFirstOrThrow();
  const ofPatient = { patient_profile_id: patientId };
  // One row per treatment, then at most one for credit: two treatments and a deposit give a
  // `rowCount` of 3.
  const rows = [
    ...items.map(({ id, ...share }) => ({
      ...ofPatient,
      kind: 'paid_by_patient_to_organization' as const,
      treatment_id: id,
      share,
    })),
    ...(deposit ? [{ ...ofPatient, kind: 'paid_by_patient_as_credit' as const, share: deposit }] : []),
  ];
  const { paymentGroupId, walletId } = await db.transaction().execute(async (transaction) => {
    await assertTreatmentsOfPatient(
      transaction,
      patientId,
      items.map(({ id }) => id),
    );
    // `details` is spread first, so that it cannot replace the values set here.
    return insertPayment(transaction, {
      ...details,
      rows,
      organizationId: clinicId ?? '',
      groupKind: 'patient_payment',
    });
  });
  return { paymentGroupId, rowCount: rows.length, walletKind: walletKindOfId(walletId) };
};
