import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { fromDbBool } from '#/library/data/dbHelpers';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { useNullableOrganization } from '#/library/user/organizationContext';

const createBuildQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db.selectFrom('organizations').select('show_public_treatment_types').where('id', '=', organizationId),
);

/** Whether the clinic also offers the services that all clinics share; true by default. */
export const useShowPublicTreatmentTypes = (): boolean => {
  const { organizationId } = useNullableOrganization();
  const { data } = useLiveQuery(organizationId ? createBuildQuery(organizationId) : skipToken);
  return fromDbBool(data?.[0]?.show_public_treatment_types ?? true);
};
