import { randomUUID } from 'node:crypto';
import { isDerivedId } from '@quorvelane/domain/derivedIds';
import {
  isOfKind,
  LEAST_AMOUNT,
  PATIENT_CREDIT_DEPOSIT_KINDS,
  PATIENT_CREDIT_WITHDRAWAL_KINDS,
} from '@quorvelane/domain/transactionKinds';
import { RefusalCode, type StoredValue, type UploadChange } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft } from './draft.ts';
import { Refusal } from './Refusal.ts';

type Values = Record<string, StoredValue>;

/**
 * What a row that spends a patient's credit adds; undefined if another device has meanwhile paid for the same treatment
 * out of the same credit. Devices derive the id of such a payment from the credit: if the other one paid for another
 * treatment, this is a payment of its own. Once all rows of the other are deleted, that credit can be spent again.
 */
export const spendCredit = (draft: Draft, sent: Values, change: UploadChange): Values | undefined => {
  const payment = String(sent.payment_group_id);
  if (!isOfKind(PATIENT_CREDIT_WITHDRAWAL_KINDS, sent.kind) || !isDerivedId(payment)) return sent;
  const spent = draft
    .findStored('transactions', { payment_group_id: payment })
    .filter(({ id }) => draft.unseenOf('transactions', id, ['treatment_id']).length === 0);
  if (spent.some((row) => row.treatment_id === sent.treatment_id)) return undefined;

  const known = draft.creditPayments.get(payment);
  const own = known ?? { id: spent.length > 0 ? randomUUID() : payment, change };
  draft.creditPayments.set(payment, own);
  if (!known && own.id !== payment) {
    const { created_at, updated_at, created_by_member_id } = sent;
    const group = {
      ...draft.read('payment_groups', payment),
      id: own.id,
      created_at,
      updated_at,
      created_by_member_id,
    };
    draft.put('payment_groups', own.id, group as AnyRow, change);
  }
  return { ...sent, payment_group_id: own.id };
};

/** Refuses payments that take more of a patient's credit than others have left of it meanwhile. */
export const judgeSpending = (draft: Draft): void => {
  for (const { id, change } of draft.creditPayments.values()) {
    const spending = draft.find('transactions', { payment_group_id: id });
    const credit = new Map<string | null, number>();
    for (const row of draft.find('transactions', { patient_profile_id: spending[0]?.patient_profile_id ?? '' })) {
      if (!row.paid_at) continue;
      const isSpent = isOfKind(PATIENT_CREDIT_WITHDRAWAL_KINDS, row.kind);
      if (!isSpent && !isOfKind(PATIENT_CREDIT_DEPOSIT_KINDS, row.kind)) continue;
      const currency = (isSpent && row.preferred_display_currency) || row.currency;
      const amounts =
        currency === row.currency
          ? []
          : draft.find('transaction_other_currency_amounts', { transaction_id: row.id, currency });
      const amount = Number(amounts[0]?.amount ?? row.amount);
      credit.set(currency, (credit.get(currency) ?? 0) + (isSpent ? -amount : amount));
    }
    const isOverdrawn = spending.some(
      (row) => (credit.get(row.preferred_display_currency || row.currency) ?? 0) <= -LEAST_AMOUNT,
    );
    if (isOverdrawn) {
      throw new Refusal(RefusalCode.DoesNotFit, 'استُخدم رصيد المريض في هذه الأثناء، ولم يعد يكفي.', change);
    }
  }
};
