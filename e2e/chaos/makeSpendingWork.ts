/*
 * Makes the random tasks in which the clinic orders lab work and pays labs and doctors, or later
 * corrects or deletes a doctor's payout. Both kinds of payment follow one path: query what is owed
 * in one currency, let the shared shareOut divide a random amount over those rows, then submit the
 * items with a wallet. Amounts, wallets, treatments and the division come from the caller, so
 * these tasks draw on the same random source as the rest. Ordering is returned apart from the list
 * because the caller runs it straight after adding a treatment.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { submitLabWorkItem } from '../../apps/clinic/src/records/labs/submitLabWorkItem';
import { deleteTransaction } from '../../apps/clinic/src/records/payments/payment/deleteTransaction';
import type { PaymentItem } from '../../apps/clinic/src/records/payments/paymentItem';
import { submitMemberTransaction } from '../../apps/clinic/src/records/payments/payout/submitMemberTransaction';
import type { PayableRow } from '../../apps/clinic/src/records/payments/quickPayment/quickPaymentItems';
import { createBuildLabPayableItemsQuery } from '../../apps/clinic/src/screens/transactions/labs/quickPayment/createBuildLabPayableItemsQuery';
import { submitLabQuickPayment } from '../../apps/clinic/src/screens/transactions/labs/quickPayment/submitLabQuickPayment';
import { createBuildMemberPayableTreatmentsQuery } from '../../apps/clinic/src/screens/transactions/members/quickPayout/createBuildMemberPayableTreatmentsQuery';
import { submitMemberQuickPayment } from '../../apps/clinic/src/screens/transactions/members/quickPayout/submitMemberQuickPayment';
import type { Random } from '../../apps/server/src/sampleClinics/random.ts';
import { SEES_ALL } from './seesAll';

/**
 * The member here is the one who records the work, not the doctor who is paid.
 */
type Desk = { db: Kysely<ClinicDatabase>; memberId: string; patientId: string };
type Scene = {
  random: Random;
  organizationId: string;
  labIds: readonly string[];
  doctorIds: readonly string[];
  currencies: readonly string[];
  amountIn(currency: string): number;
  anyWallet(desk: Desk): Promise<string | null>;
  /**
   * May find nothing, so a task that needs a treatment has to stop in that case.
   */
  anyTreatment(desk: Desk): Promise<{ id: string } | undefined>;
  /** Divides an amount among what is owed, as the form does. */
  shareOut(desk: Desk, rows: readonly PayableRow[], currency: string, amount: number): Promise<PaymentItem[]>;
};

/** Orders work from labs, and pays them and the doctors, at random. */
export const makeSpendingWork = ({ random, organizationId, labIds, doctorIds, currencies, ...scene }: Scene) => {
  const { amountIn, anyWallet, anyTreatment, shareOut } = scene;
  // Both queries for what is owed look through the same viewer, whichever member is at the desk.
  const shared = { organizationId, viewer: SEES_ALL };

  const orderWork = async (desk: Desk) => {
    const treatment = await anyTreatment(desk);
    if (!treatment) return;
    // The cast only satisfies the type of the values; the currency can be any from the list.
    const currency = random.pick(currencies) as 'USD';
    await submitLabWorkItem(desk.db, {
      values: { name: 'تاج', lab_id: random.pick(labIds), amount: amountIn(currency) / 3, currency },
      treatmentId: treatment.id,
      defaultCurrency: 'USD',
    });
  };

  const payLab = async (desk: Desk) => {
    const currency = random.pick(currencies);
    // The query is bound to one lab and one currency, and the payment is then made in that same
    // currency.
    const build = createBuildLabPayableItemsQuery({ ...shared, labId: random.pick(labIds), currency });
    const owed = await build(desk.db).execute();
    const items = await shareOut(desk, owed, currency, amountIn(currency));
    const details = { notes: null, createdByMemberId: desk.memberId, walletKey: await anyWallet(desk) };
    await submitLabQuickPayment(desk.db, { itemAmountsById: items, ...details });
  };

  const payDoctor = async (desk: Desk) => {
    // This memberId is the doctor who receives the money, while desk.memberId below is recorded as
    // the creator.
    const [currency, memberId] = [random.pick(currencies), random.pick(doctorIds)];
    const includeUnrealized = random.chance(0.5);
    const build = createBuildMemberPayableTreatmentsQuery({ ...shared, memberId, includeUnrealized, currency });
    const owed = await build(desk.db).execute();
    const items = await shareOut(desk, owed, currency, amountIn(currency));
    const details = { notes: null, createdByMemberId: desk.memberId, walletKey: await anyWallet(desk) };
    // If nothing is owed to the doctor there are no items, and no payout is written.
    if (items.length > 0)
      await submitMemberQuickPayment(desk.db, { treatmentAmountsById: items, memberId, ...details });
  };

  // Looks through the payouts of the whole clinic on this device, since a payout is not tied to
  // the desk's patient.
  const anyPayout = async ({ db }: Desk) => {
    const kind = 'paid_by_organization_to_organization_member';
    const payouts = await db.selectFrom('transactions').selectAll().where('kind', '=', kind).orderBy('id').execute();
    return payouts.length > 0 ? random.pick(payouts) : undefined;
  };

  const correctPayout = async (desk: Desk) => {
    const payout = await anyPayout(desk);
    // Stops both when there is no payout and when the payout names no payee, because the change
    // must be submitted for a member.
    if (!payout?.payee_organization_association_id) return;
    const { id, currency, treatment_id, payee_organization_association_id: memberId } = payout;
    // Changes the note, the amount or the wallet. A new amount goes along with the payout's
    // existing currency and treatment, and the payee stays as it was.
    const correction = random.pick([
      { notes: 'تصحيح' },
      { amount: amountIn(currency ?? ''), currency, treatment_id },
      { wallet_key: await anyWallet(desk) },
    ]);
    await submitMemberTransaction(desk.db, { values: { id, ...correction }, memberId });
  };

  const takePayoutBack = async (desk: Desk) => {
    const payout = await anyPayout(desk);
    if (payout) await deleteTransaction(desk.db, { transactionId: payout.id, isCreditKnown: true });
  };

  // Of the seven entries, three pay a lab and two pay a doctor, so payouts tend to exist before a
  // correction or deletion looks for one.
  return { orderWork, spendingWork: [payLab, payLab, payLab, payDoctor, payDoctor, correctPayout, takePayoutBack] };
};
