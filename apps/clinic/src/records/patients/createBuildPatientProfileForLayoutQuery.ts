import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { patientLists } from './list/patientLists';

/** A patient with phone numbers and labels; no row for patients of another clinic. */
export const createBuildPatientProfileForLayoutQuery = rememberBuilders(
  (patientId: string, organizationId: string) =>
    (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) =>
      db
        .selectFrom('patient_profiles')
        .where('patient_profiles.id', '=', patientId)
        .where('patient_profiles.organization_id', '=', organizationId)
        .limit(1)
        .selectAll('patient_profiles')
        .select((row) => patientLists(row, dbHelpers)),
);
