/*
 * Stores a payment as one or more transaction rows, one after the other. A group, if needed, is
 * written first because the rows carry its id; then each row gets its wallet, is inserted, and may
 * be followed by a record of the amount as it was entered. The caller gets the ids of the group
 * and the wallet.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { type TransactionKind, walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { insertEnteredAmount } from '#/records/money/enteredAmounts';
import { insertPaymentGroup, type PaymentGroup } from '#/records/money/paymentGroups';
import { resolveWalletIdForWrite } from '#/records/money/wallets/resolveWalletIdForWrite';
import { createId } from '#/utils/createId';
import type { PaymentItem } from '../paymentItem';

type Column = 'patient_profile_id' | 'treatment_id' | 'lab_work_item_id' | 'payee_organization_association_id';

/** One row of the payment: its share, and the columns that say what it pays for. */
type PaidRow = Partial<Pick<StoredRow<'transactions'>, Column>> & {
  kind: TransactionKind;
  share: Omit<PaymentItem, 'id'>;
};

export type PaymentDetails = {
  notes: string | null;
  /** Now, when absent. */
  paidAt?: string | null;
  createdByMemberId?: string | null;
  walletKey?: string | null;
};

type Payment = PaymentDetails & { organizationId: string; groupKind: PaymentGroup['kind']; rows: readonly PaidRow[] };

/**
 * Writes one payment: a row for each thing that it pays for. Several rows get a payment group, which then holds the
 * note. Call it within a database transaction.
 */
export const insertPayment = async (
  transaction: Kysely<ClinicDatabase>,
  { rows, organizationId, groupKind, notes, paidAt, createdByMemberId = null, walletKey = null }: Payment,
) => {
  // One timestamp for the group and its rows, so they agree exactly.
  const now = new Date().toISOString();
  const paymentGroupId = rows.length > 1 ? createId() : null;
  if (paymentGroupId) {
    await insertPaymentGroup(transaction, {
      id: paymentGroupId,
      organizationId,
      kind: groupKind,
      notes,
      createdByMemberId,
      nowIso: now,
    });
  }
  let walletId: string | null = null;
  for (const { share, ...columns } of rows) {
    const { amount, currency, enteredCurrency, enteredAmount } = share;
    // Set only if the money was entered in another currency: a share of 60 EUR entered as 30 USD
    // gives USD, one entered in EUR gives null.
    const converted = enteredCurrency && enteredCurrency !== currency ? enteredCurrency : null;
    const row = { ...columns, amount, currency, preferred_display_currency: converted };
    const walletCurrency = walletCurrencyOf(row);
    // Resolved for each row, as their currencies can differ. The value returned at the end is that
    // of the last row, or null without rows.
    walletId = (await resolveWalletIdForWrite(transaction, { walletKey, walletCurrency })) ?? null;
    const id = createId();
    await transaction
      .insertInto('transactions')
      .values({
        ...row,
        id,
        organization_id: organizationId,
        wallet_id: walletId,
        created_at: now,
        updated_at: now,
        paid_at: paidAt ?? now,
        due_at: null,
        notes: paymentGroupId ? null : notes,
        payment_group_id: paymentGroupId,
        created_by_member_id: createdByMemberId,
      } as StoredRow<'transactions'>)
      .execute();
    // Follows the insert because it refers to the new row's id. An entered amount of 0 is still
    // recorded; only a missing one is skipped.
    if (converted && enteredAmount !== undefined) {
      await insertEnteredAmount(transaction, id, { currency: converted, amount: enteredAmount }, now);
    }
  }
  return { paymentGroupId, walletId };
};
