import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { type TransactionKind, walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { createId } from '../../../utils/createId';
import { insertEnteredAmount } from '../../money/enteredAmounts';
import { assertOnePaymentCurrency, insertPaymentGroup } from '../../money/paymentGroups';
import { resolveWalletIdForWrite } from '../../money/wallets/resolveWalletIdForWrite';
import { walletKindOfId } from '../../money/wallets/walletKeys';
import { assertTreatmentsOfPatient } from '../assertTreatmentsOfPatient';
import type { PaymentItem } from '../paymentItem';

export type CreditDeposit = { amount: number; currency: string };

type Options = {
  /** What each treatment gets, in one currency handed over. */
  treatmentAmountsById: readonly PaymentItem[];
  notes: string | null;
  /** Now, when absent. */
  paidAt?: string | null;
  patientId: string;
  createdByMemberId?: string | null;
  /** What becomes the patient's credit. */
  creditDeposit?: CreditDeposit | null;
  walletKey?: string | null;
};

type Row = { amount: number; currency: string; treatment_id: string | null; preferred_display_currency: string | null };

/** Records money that a patient paid, for whatever it is: all of it, or nothing. */
export const submitQuickPayment = async (
  db: Kysely<ClinicDatabase>,
  {
    treatmentAmountsById: items,
    notes,
    paidAt = null,
    patientId,
    createdByMemberId = null,
    creditDeposit = null,
    walletKey = null,
  }: Options,
) => {
  const deposit = creditDeposit && creditDeposit.amount > 0 ? creditDeposit : null;
  assertOnePaymentCurrency([...items, ...(deposit ? [deposit] : [])]);
  const { organization_id: clinicId } = await db
    .selectFrom('patient_profiles')
    .select('organization_id')
    .where('id', '=', patientId)
    .executeTakeFirstOrThrow();
  const organizationId = clinicId ?? '';
  const rowCount = items.length + (deposit ? 1 : 0);
  const paymentGroupId = rowCount > 1 ? createId() : null;
  let walletId: string | null = null;

  await db.transaction().execute(async (transaction) => {
    const now = new Date().toISOString();
    await assertTreatmentsOfPatient(
      transaction,
      patientId,
      items.map(({ id }) => id),
    );
    if (paymentGroupId) {
      await insertPaymentGroup(transaction, {
        id: paymentGroupId,
        organizationId,
        kind: 'patient_payment',
        notes,
        createdByMemberId,
        nowIso: now,
      });
    }
    const insert = async (kind: TransactionKind, row: Row) => {
      const walletCurrency = walletCurrencyOf({ kind, ...row });
      walletId = (await resolveWalletIdForWrite(transaction, { walletKey, walletCurrency })) ?? null;
      const id = createId();
      await transaction
        .insertInto('transactions')
        .values({
          ...row,
          id,
          kind,
          patient_profile_id: patientId,
          organization_id: organizationId,
          wallet_id: walletId,
          created_at: now,
          updated_at: now,
          paid_at: paidAt ?? now,
          due_at: null,
          // Several rows are one payment, which has the note.
          notes: paymentGroupId ? null : notes,
          payment_group_id: paymentGroupId,
          created_by_member_id: createdByMemberId,
        } as StoredRow<'transactions'>)
        .execute();
      return id;
    };
    for (const { id, amount, currency, enteredCurrency, enteredAmount } of items) {
      const converted = enteredCurrency && enteredCurrency !== currency ? enteredCurrency : null;
      const row = { treatment_id: id, amount, currency, preferred_display_currency: converted };
      const transactionId = await insert('paid_by_patient_to_organization', row);
      if (converted && enteredAmount !== undefined) {
        await insertEnteredAmount(transaction, transactionId, { currency: converted, amount: enteredAmount }, now);
      }
    }
    if (deposit) {
      const { amount, currency } = deposit;
      const row = { treatment_id: null, amount, currency, preferred_display_currency: null };
      await insert('paid_by_patient_as_credit', row);
    }
  });
  return { paymentGroupId, rowCount, walletKind: walletKindOfId(walletId) };
};
