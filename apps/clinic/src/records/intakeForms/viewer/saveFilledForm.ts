import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { serverNow } from '#/library/api/serverClock';
import { UserFacingError } from '#/utils/UserFacingError';
import type { QuestionnaireResponse } from '../questionnaire/questionnaireResponse';

export const FORM_GONE_ERROR = 'لم تُحفظ الإجابات: حُذف هذا النموذج في هذه الأثناء، أو لم يعد متاحًا لك.';
export const FORM_FINALIZED_ERROR = 'لم تُحفظ الإجابات: اعتُمد هذا النموذج في هذه الأثناء.';

type Options = {
  filledFormId: string;
  response: QuestionnaireResponse;
  /** Finalises the form: nobody can change it afterwards. */
  isFinal?: boolean;
};

/** Stores the answers of a form. The screen may not know yet that it was finalised or deleted elsewhere. */
export const saveFilledForm = (
  db: Kysely<ClinicDatabase>,
  { filledFormId, response, isFinal = false }: Options,
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const stored = await transaction
      .selectFrom('filled_forms')
      .select(['response_json', 'finalized_at'])
      .where('id', '=', filledFormId)
      .executeTakeFirst();
    if (!stored) throw new UserFacingError(FORM_GONE_ERROR);
    const response_json = JSON.stringify(response);
    if (stored.finalized_at) {
      // A second press, before the screen has shown what the first one did.
      if (stored.response_json === response_json) return;
      throw new UserFacingError(FORM_FINALIZED_ERROR);
    }
    const now = new Date(serverNow()).toISOString();
    const status = response.status === 'completed' ? 'completed' : 'in_progress';
    await transaction
      .updateTable('filled_forms')
      .set({ response_json, status, updated_at: now, ...(isFinal && { finalized_at: now }) })
      .where('id', '=', filledFormId)
      .execute();
  });
