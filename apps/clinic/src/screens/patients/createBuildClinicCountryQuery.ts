import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** Where a clinic is: phone numbers are typed as they are dialled there. */
export const createBuildClinicCountryQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('organizations').select('country').where('id', '=', organizationId);
