import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** How many patients the clinic has ever had. */
export const createBuildPatientCountQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_profiles')
    .where('organization_id', '=', organizationId)
    .select(({ fn }) => fn.countAll<number>().as('count'));
