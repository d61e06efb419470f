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
 * The rows by which another device has meanwhile spent the credit that this row spends: devices derive the id of such a
 * payment from the credit. Once all its rows are deleted, that credit can be spent again.
 */
export const findSpent = (draft: Draft, { kind, payment_group_id: payment }: Values): AnyRow[] =>
  isOfKind(PATIENT_CREDIT_WITHDRAWAL_KINDS, kind) && isDerivedId(String(payment))
    ? draft
        .findStored('transactions', { payment_group_id: String(payment) })
        .filter(({ id }) => draft.unseenOf('transactions', id, ['treatment_id']).length === 0)
    : [];

/** Pays for another treatment than the other device did, in a payment of its own. `judgeSpending` sees whether it can. */
export const spendRest = (draft: Draft, sent: Values, change: UploadChange): Values => {
  const payment = String(sent.payment_group_id);
  const own = draft.restSpent.get(payment) ?? { id: randomUUID(), change };
  if (!draft.restSpent.has(payment)) {
    const { created_at, updated_at, created_by_member_id } = sent;
    const group = draft.read('payment_groups', payment) as AnyRow | undefined;
    draft.put(
      'payment_groups',
      own.id,
      { ...group, id: own.id, created_at, updated_at, created_by_member_id } as AnyRow,
      change,
    );
    draft.restSpent.set(payment, own);
  }
  return { ...sent, payment_group_id: own.id };
};

/** Refuses what spends more than the other device has left of the patient's credit. */
export const judgeSpending = (draft: Draft): void => {
  for (const { id, change } of draft.restSpent.values()) {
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
      throw new Refusal(RefusalCode.DoesNotFit, 'استُخدم رصيد المريض لمعالجة أخرى في هذه الأثناء.', change);
    }
  }
};
