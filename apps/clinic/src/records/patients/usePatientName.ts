import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { getFullName } from '#/utils/getFullName';

const createBuildPatientNameQuery = rememberBuilders(
  (patientId: string) => (db: Kysely<ClinicDatabase>) =>
    db.selectFrom('patient_profiles').select(['first_name', 'last_name']).where('id', '=', patientId),
);

/** For layers that open from a patient's page, and cover it. An empty text keeps its place until it is read. */
export const usePatientName = (patientId: string | null | undefined) => {
  const { data } = useLiveQuery(patientId ? createBuildPatientNameQuery(patientId) : skipToken, 'patient:name');
  return patientId ? getFullName(data?.[0] ?? {}) : undefined;
};
