import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { getFullName } from '#/utils/getFullName';

const createBuildPatientNameQuery = rememberBuilders(
  (patientId: string) => (db: Kysely<ClinicDatabase>) =>
    db.selectFrom('patient_profiles').select(['first_name', 'last_name']).where('id', '=', patientId),
);

/**
 * A patient's full name, for layers that cover the patient's page. An empty text until it is read, so that its space is
 * reserved.
 */
export const usePatientName = (patientId: string | null | undefined) => {
  const { data } = useLiveQuery(patientId ? createBuildPatientNameQuery(patientId) : skipToken, 'patient:name');
  return patientId ? getFullName(data?.[0] ?? {}) : undefined;
};
