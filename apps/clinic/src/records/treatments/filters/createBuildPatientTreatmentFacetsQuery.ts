import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** The services and doctors of a patient's treatments. Filters offer only these. */
export const createBuildPatientTreatmentFacetsQuery =
  (patientId: string | null | undefined) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('treatments')
      .where('patient_profile_id', '=', patientId ?? null)
      .select(['treatment_type_id', 'assigned_organization_member_id'])
      .distinct();
