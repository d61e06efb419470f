/*
 * Stores a settlement that was already worked out: it turns allocations of credit into paid
 * transactions, grouped under one payment. Allocations too small to matter are dropped first, and
 * the patient's clinic is looked up. Everything after that runs in one database transaction: the
 * treatments and the credit are checked, the payment's id is derived, and only then are rows
 * written. Each allocation is split over the wallets that hold the credit, with one transaction
 * for each share. An error at any step undoes all of the writes.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { PATIENT_CREDIT_DEPOSIT_KINDS, PATIENT_CREDIT_WITHDRAWAL_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { insertEnteredAmount } from '#/records/money/enteredAmounts';
import { ensurePaymentGroup } from '#/records/money/paymentGroups';
import { createId } from '#/utils/createId';
import { stableUuid } from '#/utils/stableUuid';
import { UserFacingError } from '#/utils/UserFacingError';
import { assertTreatmentsOfPatient } from '../assertTreatmentsOfPatient';
import { ROUNDING_TOLERANCE } from '../quickPayment/distributeQuickPayment';
import { getPatientCreditByWallet, splitCreditAcrossWallets, type WalletCreditBalance } from './creditByWallet';
import { getPatientBalanceByCurrency } from './patientBalance';
import type { CreditAllocation } from './settleCreditAcrossTreatments';

type Settlement = {
  allocations: readonly CreditAllocation[];
  patientId: string;
  createdByMemberId?: string | null;
};

/** Fails when the credit no longer covers what is to be taken from it: another device may have used it meanwhile. */
const assertCreditSuffices = async (
  tx: Kysely<ClinicDatabase>,
  patientProfileId: string,
  allocations: readonly CreditAllocation[],
) => {
  // Read through `tx`, so that the check and the writes that follow it see the same state.
  const balances = await getPatientBalanceByCurrency(tx, { patientProfileId });
  // Added up by currency before comparing: two allocations of 60 would each fit into a credit of
  // 100, but together they take 120.
  const taken: Record<string, number> = {};
  for (const { fundingCurrency, amountInFundingCurrency } of allocations) {
    taken[fundingCurrency] = (taken[fundingCurrency] ?? 0) + amountInFundingCurrency;
  }
  const isOverdrawn = Object.entries(taken).some(
    ([currency, sum]) => sum > (balances[currency] ?? 0) + ROUNDING_TOLERANCE,
  );
  if (isOverdrawn) throw new UserFacingError('تم استخدام الرصيد على جهاز آخر — الرجاء إعادة المحاولة');
};

/**
 * The payment's id is derived from all rows that make up the credit. If two offline devices spend the same credit, theirs
 * is the same payment: the server pays no treatment twice, and lets the second spend only what the first has left. Each
 * row spent or deleted makes it another one.
 */
const derivePaymentId = async (tx: Kysely<ClinicDatabase>, organizationId: string, patientId: string) => {
  // Sorted, because the ids are joined into one text and another order would give another payment
  // id. Rows that aren't paid yet count here too, although the balance leaves them out.
  const rows = await tx
    .selectFrom('transactions')
    .select('id')
    .where('patient_profile_id', '=', patientId)
    .where('kind', 'in', [...PATIENT_CREDIT_DEPOSIT_KINDS, ...PATIENT_CREDIT_WITHDRAWAL_KINDS])
    .orderBy('id')
    .execute();
  return stableUuid(organizationId, `credit_settlements:${patientId}:${rows.map(({ id }) => id).join()}`);
};

/** Pays treatments from their patient's credit. `paymentGroupId` is null when there was nothing to pay. */
export const submitCreditSettlement = async (
  db: Kysely<ClinicDatabase>,
  { allocations: given, patientId, createdByMemberId = null }: Settlement,
): Promise<{ paymentGroupId: string | null }> => {
  // Both sides must exceed the tolerance; otherwise a row could pay something for nothing, or use
  // credit without paying anything.
  const allocations = given.filter(
    ({ amountInTreatmentCurrency, amountInFundingCurrency }) =>
      amountInTreatmentCurrency > ROUNDING_TOLERANCE && amountInFundingCurrency > ROUNDING_TOLERANCE,
  );
  if (allocations.length === 0) return { paymentGroupId: null };

  const { organization_id } = await db
    .selectFrom('patient_profiles')
    .select('organization_id')
    .where('id', '=', patientId)
    .executeTakeFirstOrThrow(() => new UserFacingError('لم يُعثر على المريض على هذا الجهاز.'));

  return db.transaction().execute(async (tx) => {
    // Both checks come before the first write and refuse the settlement as a whole; no part of it
    // is stored.
    await assertTreatmentsOfPatient(
      tx,
      patientId,
      allocations.map(({ treatmentId }) => treatmentId),
    );
    await assertCreditSuffices(tx, patientId, allocations);

    // Must be derived before the rows below are inserted: they are withdrawals of the same credit
    // and would change the id.
    const paymentGroupId = await derivePaymentId(tx, organization_id ?? '', patientId);
    const nowIso = new Date().toISOString();
    const stamps = { created_at: nowIso, updated_at: nowIso };
    await ensurePaymentGroup(tx, {
      id: paymentGroupId,
      organizationId: organization_id ?? '',
      kind: 'credit_settlement',
      notes: null,
      createdByMemberId,
      nowIso,
    });

    // The wallets of a currency are read once, at its first allocation, and later allocations in
    // that currency are given the same array.
    const walletsByCurrency = new Map<string, WalletCreditBalance[]>();
    for (const allocation of allocations) {
      const { treatmentId, treatmentCurrency, amountInTreatmentCurrency } = allocation;
      const { fundingCurrency, amountInFundingCurrency } = allocation;
      const isConverted = fundingCurrency !== treatmentCurrency;
      const wallets =
        walletsByCurrency.get(fundingCurrency) ??
        (await getPatientCreditByWallet(tx, { patientProfileId: patientId, currency: fundingCurrency }));
      walletsByCurrency.set(fundingCurrency, wallets);

      const shares = splitCreditAcrossWallets(amountInFundingCurrency, wallets);
      let rest = amountInTreatmentCurrency;
      for (const [index, share] of shares.entries()) {
        const isLast = index === shares.length - 1;
        // Each share pays its proportion of the treatment's amount, and the last takes what
        // rounding left. If 10 euros pay 11 dollars from wallets holding 3.33 and 6.67, the first
        // row gets 11 × 3.33 / 10 = 3.66 and the last 11 − 3.66 = 7.34, so the rows still add up
        // to 11.
        const amount = roundToCents(
          isLast ? rest : (amountInTreatmentCurrency * share.amount) / amountInFundingCurrency,
        );
        rest -= amount;
        const id = createId();
        // `amount` is in the treatment's currency, as it lowers what is owed there. `paid_at` has
        // to be set, since the credit balance ignores rows without it. For converted credit,
        // `preferred_display_currency` names the currency that the credit is taken from.
        await tx
          .insertInto('transactions')
          .values({
            id,
            ...stamps,
            patient_profile_id: patientId,
            organization_id,
            treatment_id: treatmentId,
            amount,
            currency: treatmentCurrency,
            preferred_display_currency: isConverted ? fundingCurrency : null,
            kind: 'patient_credit_applied_to_treatment',
            paid_at: nowIso,
            due_at: null,
            notes: null,
            payment_group_id: paymentGroupId,
            created_by_member_id: createdByMemberId,
            wallet_id: share.walletId,
          })
          .execute();
        const entered = { currency: fundingCurrency, amount: share.amount };
        // Keeps what the share took from the credit in its own currency, such as the 3.33 euros
        // behind 3.66 dollars. It refers to the transaction by id and so follows its insert.
        if (isConverted) await insertEnteredAmount(tx, id, entered, nowIso);
      }
    }
    return { paymentGroupId };
  });
};
