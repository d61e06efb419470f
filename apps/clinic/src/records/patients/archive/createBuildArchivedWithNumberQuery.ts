/*
 * Builds the query that names up to three archived patients for a typed number, and gives no rows
 * once an unarchived patient of the same organization matches it, too.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { patientsCalled } from '../patientsLike';

type Asked = { organizationId: string; number: string };

/** The archived patients with a file number that nobody else in the clinic has. */
export const createBuildArchivedWithNumberQuery = rememberBuilders(
  ({ organizationId, number }: Asked) =>
    (db: Kysely<ClinicDatabase>) => {
      // Used twice: as the rows to return and inside `not exists`. If archived A and C match, both
      // are returned, the latest archived first. If active B matches as well, the result is empty,
      // not just shorter.
      const owners = db
        .selectFrom('patient_profiles')
        .where('organization_id', '=', organizationId)
        .where('id', 'in', patientsCalled(number, null) as never);
      return owners
        .select(['id', 'first_name', 'last_name'])
        .where('archived_at', 'is not', null)
        .where(({ not, exists }) => not(exists(owners.select('id').where('archived_at', 'is', null))))
        .orderBy('archived_at', 'desc')
        .limit(3);
    },
);
