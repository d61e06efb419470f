import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

export type ArchivedPatientTarget = { patientId: string } | { treatmentId: string };

/** The time at which a patient, or the patient of a treatment, was archived. */
export const createBuildArchivedPatientQuery = (target: ArchivedPatientTarget) => (db: Kysely<ClinicDatabase>) => {
  const query = db.selectFrom('patient_profiles').select('patient_profiles.archived_at');
  if ('patientId' in target) return query.where('patient_profiles.id', '=', target.patientId);
  return query.where('patient_profiles.id', 'in', (treatment) =>
    treatment.selectFrom('treatments').select('patient_profile_id').where('treatments.id', '=', target.treatmentId),
  );
};
