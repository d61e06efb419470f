import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { getFullName } from '#/utils/getFullName';

/** The clinic's patients by name alone, those changed last first. */
export const createBuildPatientNamesQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_profiles')
    .select(['patient_profiles.id', 'patient_profiles.first_name', 'patient_profiles.last_name'])
    .where('patient_profiles.organization_id', '=', organizationId)
    .orderBy('patient_profiles.updated_at', 'desc')
    .orderBy('patient_profiles.created_at', 'desc');

/** Those of them who are chosen; one of another clinic, or who is gone, is none of them. */
export const createBuildChosenPatientsQuery =
  (organizationId: string, ids: readonly string[]) => (db: Kysely<ClinicDatabase>) =>
    createBuildPatientNamesQuery(organizationId)(db).where('patient_profiles.id', 'in', ids);

/** Whose a list is that belongs to one patient, for its papers. */
export const readPatientName = (patientId: string) => async (db: Kysely<ClinicDatabase>, organizationId: string) =>
  getFullName((await createBuildChosenPatientsQuery(organizationId, [patientId])(db).executeTakeFirst()) ?? {});
