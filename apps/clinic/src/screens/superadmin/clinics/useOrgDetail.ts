import { ORGANIZATIONS_QUERY_KEY } from '@quorvelane/superadmin-db/createSuperadminDb';
import { eq, useLiveQuery } from '@tanstack/react-db';
import { useSuperadminDb } from '../frame/SuperadminDbContext';

/** One clinic's row; undefined while it is loading, and if the operator can't see such a clinic. */
export const useOrgDetail = (orgId: string) => {
  const { attempt, collections } = useSuperadminDb();
  const { data, isLoading } = useLiveQuery({
    queryKey: [...ORGANIZATIONS_QUERY_KEY, 'detail', orgId, attempt],
    query: (q) =>
      q.from({ organization: collections.organizations }).where(({ organization }) => eq(organization.id, orgId)),
  });
  return { organization: data[0], isLoading };
};
