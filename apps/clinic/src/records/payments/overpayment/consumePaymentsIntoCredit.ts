import { roundAmount, roundToCents } from '@quorvelane/domain/currencies';
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely, Transaction } from 'kysely';
import { deleteTransactions } from '#/records/money/deleteTransactions';
import { insertEnteredAmount } from '#/records/money/enteredAmounts';
import { ensurePaymentGroup } from '#/records/money/paymentGroups';
import { stableUuid } from '#/utils/stableUuid';
import { type ConsumptionStep, isAppliedCredit, planPaymentConsumption } from './planPaymentConsumption';

type Tx = Transaction<ClinicDatabase>;

const PAYMENT_COLUMNS = [
  'id',
  'amount',
  'currency',
  'kind',
  'paid_at',
  'preferred_display_currency',
  'wallet_id',
  'updated_at',
] as const;
export type SettledPayment = Pick<StoredRow<'transactions'>, (typeof PAYMENT_COLUMNS)[number]>;

/** The payments that count for a treatment, the newest first. */
export const readSettledPayments = (db: Kysely<ClinicDatabase>, treatmentId: string): Promise<SettledPayment[]> =>
  db
    .selectFrom('transactions')
    .select(PAYMENT_COLUMNS)
    .where('treatment_id', '=', treatmentId)
    .where('kind', 'in', PATIENT_PAYMENT_KINDS)
    .where('paid_at', 'is not', null)
    .orderBy('paid_at', 'desc')
    // A fixed order, so that two devices take the same payments.
    .orderBy('id')
    .execute();

/** How much of what was paid for a treatment is the patient's credit now, by currency. */
export type CreditConversion = {
  /** Payments that became new credit rows. */
  creditedByCurrency: Record<string, number>;
  /** Credit that had been applied to the treatment, and is free again. */
  releasedFromApplications: Record<string, number>;
  creditRowIds: string[];
};

export const nothingConverted = (): CreditConversion => ({
  creditedByCurrency: {},
  releasedFromApplications: {},
  creditRowIds: [],
});

const addTo = (totals: Record<string, number>, currency: string | null, amount: number) => {
  totals[currency ?? ''] = roundToCents((totals[currency ?? ''] ?? 0) + amount);
};

export type CreditOwner = {
  patientProfileId: string;
  organizationId: string;
  createdByMemberId: string | null;
};

/** One conversion by the user, which may turn payments of several treatments into credit. It collects the `result`. */
export type CreditCall = CreditOwner & {
  nowIso: string;
  result: CreditConversion;
  /** The payment group of all new rows, once the first is written. */
  groupId?: string;
};

/**
 * The part of a payment's amount in another currency that goes with the credit. Not rounded to cents, so that none is
 * lost.
 */
const shareOf = (amount: number, kept: number, step: ConsumptionStep<SettledPayment>) =>
  step.takesWholePayment ? amount : roundAmount(amount - kept, 6);

/** Takes `target` out of the payments, and makes it the patient's credit. */
export const consumePaymentsIntoCredit = async (
  tx: Tx,
  { target, notes, payments }: { target: number | 'all'; notes: string; payments: readonly SettledPayment[] },
  call: CreditCall,
): Promise<void> => {
  for (const step of planPaymentConsumption(payments, target)) {
    const converted = await tx
      .selectFrom('transaction_other_currency_amounts')
      .select(['id', 'currency', 'amount'])
      .where('transaction_id', '=', step.payment.id)
      .execute();
    const formerAmount = step.payment.amount as number;
    const conversions = converted.flatMap(({ id, currency, amount }) => {
      if (!currency || amount === null) return [];
      const kept = roundToCents((amount * step.remainder) / formerAmount);
      return [{ id, currency, kept, taken: shareOf(amount, kept, step) }];
    });
    if (isAppliedCredit(step.payment)) {
      addTo(call.result.releasedFromApplications, step.payment.currency, step.takenAmount);
    } else {
      const creditRowId = await insertCreditRow(tx, step, notes, call);
      for (const { currency, taken } of conversions) {
        await insertEnteredAmount(tx, creditRowId, { currency, amount: taken }, call.nowIso);
      }
      addTo(call.result.creditedByCurrency, step.payment.currency, step.takenAmount);
      call.result.creditRowIds.push(creditRowId);
    }
    await leaveRemainder(tx, step, conversions, call.nowIso);
  }
};

/**
 * The row's id is derived from the payment that it was made of. If two offline devices turn the same payment into
 * credit, both write the same row, and the patient has the money once.
 */
const insertCreditRow = async (
  tx: Tx,
  { payment, takenAmount }: ConsumptionStep<SettledPayment>,
  notes: string,
  call: CreditCall,
): Promise<string> => {
  const { patientProfileId, organizationId, createdByMemberId, nowIso } = call;
  const deposit = `credit_deposits:${payment.id}:${payment.updated_at}:${payment.amount}`;
  const id = await stableUuid(organizationId, deposit);
  call.groupId ??= await stableUuid(organizationId, `credit_conversions:${id}`);
  await ensurePaymentGroup(tx, {
    id: call.groupId,
    organizationId,
    kind: 'credit_conversion',
    notes: null,
    createdByMemberId,
    nowIso,
  });
  await tx
    .insertInto('transactions')
    .values({
      id,
      patient_profile_id: patientProfileId,
      organization_id: organizationId,
      treatment_id: null,
      amount: takenAmount,
      currency: payment.currency,
      preferred_display_currency: payment.preferred_display_currency,
      wallet_id: payment.wallet_id,
      kind: 'paid_by_patient_as_credit',
      created_at: nowIso,
      updated_at: nowIso,
      paid_at: payment.paid_at,
      due_at: null,
      notes,
      payment_group_id: call.groupId,
      created_by_member_id: createdByMemberId,
    } as StoredRow<'transactions'>)
    .execute();
  return id;
};

const leaveRemainder = async (
  tx: Tx,
  { payment, remainder, takesWholePayment }: ConsumptionStep<SettledPayment>,
  conversions: readonly { id: string; kept: number }[],
  nowIso: string,
) => {
  if (takesWholePayment) return deleteTransactions(tx, [payment.id]);
  await tx
    .updateTable('transactions')
    .set({ amount: remainder, updated_at: nowIso })
    .where('id', '=', payment.id)
    .execute();
  for (const { id, kept } of conversions) {
    await tx
      .updateTable('transaction_other_currency_amounts')
      .set({ amount: kept, updated_at: nowIso })
      .where('id', '=', id)
      .execute();
  }
};
