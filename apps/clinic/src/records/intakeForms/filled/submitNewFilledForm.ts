/*
 * Stores a new filled form in one transaction: it reads the questions of the chosen version,
 * derives an empty response from them and inserts that under a fresh id. The promise gives the id
 * only after the commit, so a caller can open the form at once.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { serverNow } from '#/library/api/serverClock';
import { createId } from '#/utils/createId';
import { parseQuestionnaire } from '../questionnaire/parseQuestionnaire';
import { createEmptyResponse, type QuestionnaireResponse } from '../questionnaire/questionnaireResponse';

type NewForm = {
  versionId: string;
  organizationId: string;
  patientId: string;
  treatmentId?: string;
};

const NO_QUESTIONS: QuestionnaireResponse = { resourceType: 'QuestionnaireResponse', status: 'in-progress', item: [] };

/** Creates a form without answers, and returns its id. */
export const submitNewFilledForm = (
  db: Kysely<ClinicDatabase>,
  { versionId, organizationId, patientId, treatmentId }: NewForm,
): Promise<string> =>
  db.transaction().execute(async (transaction) => {
    const version = await transaction
      .selectFrom('form_template_versions')
      .select('questionnaire_json')
      .where('id', '=', versionId)
      .executeTakeFirst();
    // Undefined if the version is not found or its questions cannot be parsed; the form is still
    // created then, with no items.
    const questionnaire = parseQuestionnaire(version?.questionnaire_json);
    const response = questionnaire ? createEmptyResponse(questionnaire) : NO_QUESTIONS;
    const id = createId();
    // One reading serves both times, so a new form starts with `updated_at` equal to `created_at`.
    // The list of forms sorts by `updated_at`.
    const now = new Date(serverNow()).toISOString();
    await transaction
      .insertInto('filled_forms')
      .values({
        id,
        organization_id: organizationId,
        patient_profile_id: patientId,
        treatment_id: treatmentId ?? null,
        form_template_version_id: versionId,
        response_json: JSON.stringify(response),
        status: 'in_progress',
        created_at: now,
        updated_at: now,
      } as never)
      .execute();
    return id;
  });
