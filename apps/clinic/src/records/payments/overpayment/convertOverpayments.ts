/*
 * Measures how far the settled payments of a treatment exceed its price, and moves that excess
 * into patient credit. One reader, readOverpaid, serves both the preview and the conversion, so
 * they agree on what counts as too much. The conversion runs in one database transaction: it first
 * checks that the treatments belong to the patient, then reads and consumes the payments treatment
 * by treatment, while a shared call object gathers the result.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { assertTreatmentsOfPatient } from '../assertTreatmentsOfPatient';
import {
  type CreditCall,
  type CreditConversion,
  type CreditOwner,
  consumePaymentsIntoCredit,
  nothingConverted,
  readSettledPayments,
  type SettledPayment,
} from './consumePaymentsIntoCredit';
import { type PlanShape, planPaymentConsumption, shapeOfPlan } from './planPaymentConsumption';

type Db = Kysely<ClinicDatabase>;

export const overpaymentCreditNote = (treatmentLabel: string) =>
  `تم تحويل المبلغ المدفوع زيادة عن المعالجة "${treatmentLabel}" إلى رصيد المريض`;

/**
 * A missing amount or price counts as 0, so without a price the whole paid sum is excess. Rounding
 * comes last: payments of 69.996 and 30.004 against a price of 70 give 30, while 10.004 against 10
 * gives 0.
 */
const overpaidExcess = (payments: readonly SettledPayment[], price: number | null): number =>
  roundToCents(payments.reduce((sum, { amount }) => sum + (amount ?? 0), 0) - (price ?? 0));

const readOverpaid = async (db: Db, treatmentId: string) => {
  const treatment = await db
    .selectFrom('treatments')
    .select(['amount', 'assigned_organization_member_id as assignedMemberId'])
    .where('id', '=', treatmentId)
    .executeTakeFirst();
  // A missing treatment gives the same answer as one that is not overpaid, so the callers pass
  // over both alike.
  if (!treatment) return undefined;
  const payments = await readSettledPayments(db, treatmentId);
  const excess = overpaidExcess(payments, treatment.amount);
  return hasPositiveAmount(excess) ? { ...treatment, payments, excess } : undefined;
};

/** What a conversion would do to the payments of an overpaid treatment; undefined when there is nothing to convert. */
export const readOverpaymentConversion = async (
  db: Db,
  treatmentId: string,
): Promise<{ shape: PlanShape; assignedMemberId: string | null } | undefined> => {
  const overpaid = await readOverpaid(db, treatmentId);
  const plan = overpaid ? planPaymentConsumption(overpaid.payments, overpaid.excess) : [];
  return overpaid && plan.length > 0
    ? { shape: shapeOfPlan(plan), assignedMemberId: overpaid.assignedMemberId }
    : undefined;
};

export type LabelledTreatment = { treatmentId: string; treatmentLabel: string };
type Options = CreditOwner & { now?: Date };

/** Turns what was paid beyond the prices of a patient's treatments into credit: of all treatments, or of none. */
export const convertOverpaymentsToCredit = async (
  db: Db,
  { treatments, now = new Date(), ...owner }: Options & { treatments: readonly LabelledTreatment[] },
): Promise<CreditConversion> => {
  // Shared by the whole loop below: consumePaymentsIntoCredit gets the same object for every
  // treatment, so the totals add up in `result` and the rows have one time.
  const call: CreditCall = { ...owner, nowIso: now.toISOString(), result: nothingConverted() };
  if (treatments.length === 0) return call.result;
  await db.transaction().execute(async (tx) => {
    const ids = treatments.map(({ treatmentId }) => treatmentId);
    await assertTreatmentsOfPatient(tx, owner.patientProfileId, ids);
    for (const { treatmentId, treatmentLabel } of treatments) {
      // Read through `tx` and only when its turn comes, so the excess reflects what earlier rounds
      // have already changed.
      const overpaid = await readOverpaid(tx, treatmentId);
      if (!overpaid) continue;
      const { payments, excess } = overpaid;
      await consumePaymentsIntoCredit(
        tx,
        { payments, target: excess, notes: overpaymentCreditNote(treatmentLabel) },
        call,
      );
    }
  });
  return call.result;
};

export const convertTreatmentOverpaymentToCredit = (
  db: Db,
  { treatmentId, treatmentLabel, ...options }: Options & LabelledTreatment,
): Promise<CreditConversion> =>
  convertOverpaymentsToCredit(db, { ...options, treatments: [{ treatmentId, treatmentLabel }] });
