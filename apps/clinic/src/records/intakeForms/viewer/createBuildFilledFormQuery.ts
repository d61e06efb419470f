/*
 * Prepares the query in two steps: the ids are fixed first, and the database comes later from
 * whoever runs it. The left joins keep the form's row even if its questions or its patient are not
 * there; useFilledForm then takes an empty version_id as a missing form, and questions it can't
 * parse as unreadable.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Target = { patientId: string; filledFormId: string };

/** One form with its questions and its patient. The patient is compared, since an address may name another's form. */
export const createBuildFilledFormQuery =
  ({ patientId, filledFormId }: Target) =>
  (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('filled_forms')
      .leftJoin('form_template_versions', 'form_template_versions.id', 'filled_forms.form_template_version_id')
      .leftJoin('patient_profiles', 'patient_profiles.id', 'filled_forms.patient_profile_id')
      .select([
        'filled_forms.id',
        'filled_forms.response_json',
        'filled_forms.finalized_at',
        'form_template_versions.id as version_id',
        'form_template_versions.questionnaire_json',
        'patient_profiles.first_name',
        'patient_profiles.last_name',
        'patient_profiles.date_of_birth',
        'patient_profiles.gender',
      ])
      .where('filled_forms.id', '=', filledFormId)
      .where('filled_forms.patient_profile_id', '=', patientId);
