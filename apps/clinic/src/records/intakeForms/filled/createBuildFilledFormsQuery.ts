import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';

/** The forms that were filled in for a patient, or only those of one treatment; what changed last comes first. */
export const createBuildFilledFormsQuery = rememberBuilders(
  (organizationId: string, patientId: string, treatmentId?: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('filled_forms')
      .innerJoin('form_template_versions', 'form_template_versions.id', 'filled_forms.form_template_version_id')
      .innerJoin('form_templates', 'form_templates.id', 'form_template_versions.form_template_id')
      .where('filled_forms.patient_profile_id', '=', patientId)
      .where('filled_forms.organization_id', '=', organizationId)
      .$if(treatmentId !== undefined, (own) => own.where('filled_forms.treatment_id', '=', treatmentId ?? ''))
      .select([
        'filled_forms.id',
        'filled_forms.status',
        'filled_forms.updated_at',
        'filled_forms.created_at',
        'form_templates.name',
      ])
      .orderBy('filled_forms.updated_at', 'desc'),
);
