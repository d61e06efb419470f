import { useMemo } from 'react';
import { useLiveQuery } from '../../library/data/liveQueries';
import { useOrganization } from '../../library/user/organizationContext';
import { createBuildOrganizationMembersQuery } from '../../library/user/queries';
import { sortMembers } from '../../library/user/sortMembers';
import { useUser } from '../../library/user/userContext';
import { getFullName } from '../../utils/getFullName';

/** Whose patients one can ask for: former doctors of the clinic too, for their patients are still there. */
export const useDoctors = () => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const { data } = useLiveQuery(
    useMemo(() => createBuildOrganizationMembersQuery(organizationId), [organizationId]),
    'organization:members',
  );
  return useMemo(
    () =>
      sortMembers(data ?? [], userId)
        .filter(({ roles }) => roles.includes('doctor'))
        .map((member) => ({ id: member.id, name: getFullName(member) || '(بدون اسم)' })),
    [data, userId],
  );
};

export type Doctor = ReturnType<typeof useDoctors>[number];
