import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { namesakeNumberExpr } from '../namesakes/namesakeSql';
import { patientNameInFile } from '../namesakes/patientNameInFile';

/** The names of the clinic's patients, the most recently updated first. */
export const createBuildPatientNamesQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_profiles')
    .select(['patient_profiles.id', 'patient_profiles.first_name', 'patient_profiles.last_name'])
    .where('patient_profiles.organization_id', '=', organizationId)
    .orderBy('patient_profiles.updated_at', 'desc')
    .orderBy('patient_profiles.created_at', 'desc');

/** The names of the selected patients, as far as they still exist in this clinic. */
export const createBuildChosenPatientsQuery =
  (organizationId: string, ids: readonly string[]) => (db: Kysely<ClinicDatabase>) =>
    createBuildPatientNamesQuery(organizationId)(db)
      .select(namesakeNumberExpr.as('patient_number'))
      .where('patient_profiles.id', 'in', ids);

/** Reads a patient's name for the files that are exported from their page. */
export const readPatientName = (patientId: string) => async (db: Kysely<ClinicDatabase>, organizationId: string) =>
  patientNameInFile((await createBuildChosenPatientsQuery(organizationId, [patientId])(db).executeTakeFirst()) ?? {});
