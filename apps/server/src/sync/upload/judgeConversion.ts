import { roundToCents } from '@quorvelane/domain/currencies';
import { HANDED_OVER_KINDS, isOfKind, PATIENT_CREDIT_DEPOSIT_KINDS } from '@quorvelane/domain/transactionKinds';
import { RefusalCode } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft, DraftedRow } from './draft.ts';
import { Refusal } from './Refusal.ts';

const isDeposit = (row: AnyRow | undefined) => isOfKind(PATIENT_CREDIT_DEPOSIT_KINDS, row?.kind);
const isPayment = (row: AnyRow | undefined) => isOfKind(HANDED_OVER_KINDS, row?.kind);

/** Less than a cent, and more than what binary fractions lose. */
const TOLERANCE = 0.001;

/**
 * When payments are turned into a patient's credit, the total must stay the same. If it does not, somebody has changed
 * those payments meanwhile.
 */
export const judgeConversion = (draft: Draft): void => {
  const money = [...draft.drafted].filter(({ table }) => table === 'transactions');
  const isNewCredit = ({ after, change }: DraftedRow) =>
    change.operation === 'insert' &&
    isDeposit(after) &&
    draft.read('payment_groups', String(after?.payment_group_id))?.kind === 'credit_conversion';
  const change = money.find(isNewCredit)?.change ?? [...draft.knownCredit.values()][0];
  // An import adds credit together with the payments of which it was made.
  const isPaidNow = money.some(({ before, after }) => !before && isPayment(after));
  if (!change || isPaidNow) return;

  const gained = new Map<unknown, number>();
  const rounded = new Map<unknown, number>();
  const add = (sums: Map<unknown, number>, currency: unknown, amount: number) =>
    sums.set(currency, (sums.get(currency) ?? 0) + amount);
  const count = (row: AnyRow | undefined, sign: 1 | -1) => {
    if (!row?.paid_at || !(isPayment(row) || isDeposit(row))) return;
    const amount = Number(row.amount);
    add(gained, row.currency, sign * amount);
    // What stays of a payment is rounded to cents.
    if (sign < 0) add(rounded, row.currency, Math.abs(amount - roundToCents(amount)));
  };
  for (const { before, after } of money) {
    count(before, -1);
    count(after, 1);
  }
  const isRounding = (amount: number, currency: unknown) =>
    Math.abs(amount) <= (rounded.get(currency) ?? 0) + TOLERANCE;
  if ([...gained].every(([currency, amount]) => isRounding(amount, currency))) return;
  throw new Refusal(RefusalCode.DoesNotFit, 'تغيّرت الدفعات التي تُحوَّل إلى رصيد في هذه الأثناء.', change);
};
