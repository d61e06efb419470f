import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** One patient of a clinic, if it has any, archived or not. */
export const createBuildAnyPatientQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('patient_profiles').select('id').where('organization_id', '=', organizationId).limit(1);
