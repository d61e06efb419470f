import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';

const createBuildFirstChairsQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('chairs')
    .select('id')
    .where('organization_id', '=', organizationId)
    .where('archived_at', 'is', null)
    .limit(2);

/** Whether the clinic has several chairs, so that an appointment has to say on which it is. */
export const useIsMultiChairOrg = () => {
  const { organizationId } = useNullableOrganization();
  const build = useMemo(() => createBuildFirstChairsQuery(organizationId ?? ''), [organizationId]);
  return (useLiveQuery(build, 'organization:first-chairs').data?.length ?? 0) > 1;
};
