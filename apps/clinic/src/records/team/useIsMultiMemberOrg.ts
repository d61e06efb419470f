import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildOrgMemberCountQuery } from './memberQueries';

/**
 * Whether the clinic has several members, so that it matters who recorded something, and who may see it. False until
 * that is known.
 */
export const useIsMultiMemberOrg = () => {
  const { organizationId } = useNullableOrganization();
  const build = useMemo(() => createBuildOrgMemberCountQuery(organizationId ?? ''), [organizationId]);
  return Number(useLiveQuery(build, 'organization:member-count').data?.[0]?.member_count ?? 0) > 1;
};
