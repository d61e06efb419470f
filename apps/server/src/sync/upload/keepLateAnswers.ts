import { randomUUID } from 'node:crypto';
import { RefusalCode, type StoredValue, type UploadChange } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft } from './draft.ts';
import { Refusal } from './Refusal.ts';

/**
 * Answers that a patient gave without a network, to a form that was finalised meanwhile: it stays as it is, and they
 * become a form of their own, since there may be an allergy among them. `knew` are the answers that
 * the form had on that device before.
 */
export const keepLateAnswers = (
  draft: Draft,
  form: AnyRow,
  sent: Record<string, StoredValue>,
  knew: string,
  change: UploadChange,
): Refusal => {
  const { patient_profile_id, form_template_version_id } = form;
  const earlier = draft
    .find('filled_forms', { patient_profile_id, form_template_version_id, response_json: knew } as object)
    .find(({ id, finalized_at }) => id !== form.id && !finalized_at);
  const own = earlier ?? {
    ...form,
    id: randomUUID(),
    created_at: sent.updated_at ?? form.updated_at,
    // A device sends the status only when that changes, and nobody has looked at these answers yet.
    status: 'in_progress',
    finalized_at: null,
  };
  draft.put('filled_forms', own.id, { ...own, ...sent } as AnyRow, change);
  const reason = 'اعتُمد هذا النموذج في هذه الأثناء، فحُفظت الأجوبة الأحدث في نموذج مستقل بجانبه.';
  return new Refusal(RefusalCode.DoesNotFit, reason, change);
};
