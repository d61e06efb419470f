import { RefusalCode } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft, DraftedRow } from './draft.ts';
import { Refusal } from './Refusal.ts';

const HANDED_OVER: readonly unknown[] = ['paid_by_patient_to_organization', 'paid_by_patient_as_credit'];

/** Each row may have been rounded once. */
const ROUNDING = 0.01;

/**
 * When payments are turned into a patient's credit, the total must stay the same. If it does not, somebody has changed
 * those payments meanwhile.
 */
export const judgeConversion = (draft: Draft): void => {
  const money = [...draft.drafted].filter(({ table }) => table === 'transactions');
  const isNewCredit = ({ after, change }: DraftedRow) =>
    change.operation === 'insert' &&
    after?.kind === 'paid_by_patient_as_credit' &&
    draft.read('payment_groups', String(after.payment_group_id))?.kind === 'credit_conversion';
  const change = money.find(isNewCredit)?.change ?? [...draft.knownDeposits.values()][0];
  // An import brings what was paid along with it.
  const isPaidNow = money.some(({ before, after }) => !before && after?.kind === 'paid_by_patient_to_organization');
  if (!change || isPaidNow) return;

  const gained = new Map<unknown, number>();
  const count = (row: AnyRow | undefined, sign: 1 | -1) => {
    if (!row?.paid_at || !HANDED_OVER.includes(row.kind)) return;
    gained.set(row.currency, (gained.get(row.currency) ?? 0) + sign * Number(row.amount));
  };
  for (const { before, after } of money) {
    count(before, -1);
    count(after, 1);
  }
  if ([...gained.values()].every((amount) => Math.abs(amount) <= ROUNDING * money.length)) return;
  throw new Refusal(RefusalCode.DoesNotFit, 'تغيّرت الدفعات التي تُحوَّل إلى رصيد في هذه الأثناء.', change);
};
