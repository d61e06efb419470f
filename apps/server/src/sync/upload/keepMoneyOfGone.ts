import { kindOfMoney } from '@quorvelane/domain/transactionKinds';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft, DraftedRow } from './draft.ts';

const CREDIT_NOTE = 'دفعة عن معالجة حُذفت قبل وصول الدفعة، فبقيت رصيدًا للمريض.';
const LAB_NOTE = 'دفعة لمخبر عن عمل حُذف قبل وصول الدفعة.';
const PAYOUT_NOTE = 'دفعة عن معالجة حُذفت قبل وصول الدفعة.';

/**
 * Handles payments that arrive after the treatment that they were for was deleted. The money changed hands all the
 * same: a patient's payment becomes credit, and what the clinic paid stays an expense or a payout. Null for every other
 * row, also for money that was only promised: that is refused, as the treatment's deletion would have deleted it.
 */
export const keepMoneyOfGone = (draft: Draft, { table, before, after }: DraftedRow): AnyRow | null => {
  if (table !== 'transactions' || before || !after?.paid_at) return null;
  const isGone = (named: 'treatments' | 'lab_work_items', id: unknown) => !!id && !draft.read(named, String(id));
  const hasNoTreatment = isGone('treatments', after.treatment_id);
  const hasNoWork = isGone('lab_work_items', after.lab_work_item_id);
  if (!hasNoTreatment && !hasNoWork) return null;
  const kept = {
    ...after,
    ...(hasNoTreatment && { treatment_id: null }),
    ...(hasNoWork && { lab_work_item_id: null }),
  };
  const noted = (note: string) => ({ ...kept, notes: after.notes ?? note });
  const money = kindOfMoney(after.kind);
  switch (money?.countsAs) {
    case 'income':
      // Credit that was applied to the treatment still is the patient's.
      return after.patient_profile_id && !money.credit
        ? { ...noted(CREDIT_NOTE), kind: 'paid_by_patient_as_credit' }
        : null;
    case 'payout':
      return noted(PAYOUT_NOTE);
    case 'expense':
      return hasNoWork ? noted(LAB_NOTE) : kept;
    case 'deposit':
    case 'correction':
    case 'transfer':
    case undefined:
      return null;
  }
};
