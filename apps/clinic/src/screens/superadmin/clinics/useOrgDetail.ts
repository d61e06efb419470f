import { ORGANIZATIONS_QUERY_KEY } from '@quorvelane/superadmin-db/createSuperadminDb';
import { eq, useLiveQuery } from '@tanstack/react-db';
import { useSuperadminDb } from '../frame/SuperadminDbContext';

/** One clinic's row; undefined while it isn't loaded, and where there is none in sight. */
export const useOrgDetail = (orgId: string) => {
  const { organizations } = useSuperadminDb().collections;
  const { data, isLoading } = useLiveQuery({
    queryKey: [...ORGANIZATIONS_QUERY_KEY, 'detail', orgId],
    query: (q) => q.from({ organization: organizations }).where(({ organization }) => eq(organization.id, orgId)),
  });
  return { organization: data[0], isLoading };
};
