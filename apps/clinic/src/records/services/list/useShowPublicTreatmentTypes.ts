import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { fromDbBool } from '#/library/data/dbHelpers';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';

const createBuildQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('organizations').select('show_public_treatment_types').where('id', '=', organizationId);

/** Whether the clinic also offers the services that all clinics share. It does until it says no. */
export const useShowPublicTreatmentTypes = (): boolean => {
  const { organizationId } = useOrganization();
  const { data } = useLiveQuery(useMemo(() => createBuildQuery(organizationId), [organizationId]));
  return fromDbBool(data?.[0]?.show_public_treatment_types ?? true);
};
