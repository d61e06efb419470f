import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft, DraftedRow } from './draft.ts';

const NOTE = 'دفعة عن معالجة حُذفت قبل وصول الدفعة، فبقيت رصيدًا للمريض.';

/**
 * A payment that arrives when its treatment is gone: the money lies in the drawer all the same, so it is the patient's
 * credit. Undefined for every other row.
 */
export const keepAsCredit = (draft: Draft, { table, before, after }: DraftedRow): AnyRow | undefined => {
  const isPayment = table === 'transactions' && !before && after?.kind === 'paid_by_patient_to_organization';
  if (!isPayment || !after.treatment_id || !after.patient_profile_id) return undefined;
  if (draft.read('treatments', String(after.treatment_id))) return undefined;
  return { ...after, kind: 'paid_by_patient_as_credit', treatment_id: null, notes: after.notes ?? NOTE };
};
