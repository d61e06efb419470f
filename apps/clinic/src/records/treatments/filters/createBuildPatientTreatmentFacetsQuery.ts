import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** The services and doctors that occur among a patient's treatments: others need not be offered as filters. */
export const createBuildPatientTreatmentFacetsQuery =
  (patientId: string | null | undefined) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('treatments')
      .where('patient_profile_id', '=', patientId ?? null)
      .select(['treatment_type_id', 'assigned_organization_member_id'])
      .distinct();
