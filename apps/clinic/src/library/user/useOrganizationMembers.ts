import { parseRoles } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '../data/liveQueries';
import { useOrganization } from './organizationContext';
import { createBuildOrganizationMembersQuery } from './queries';
import { useUser } from './userContext';

type Named = { user_id: string | null; first_name: string | null; roles: string | null };

/** The viewer first, then members by first name, then those without one. */
export const sortMembers = <Member extends Named>(members: readonly Member[], viewerId: string) =>
  members
    .filter((member) => member.user_id !== null)
    .map((member) => ({ ...member, roles: parseRoles(member.roles) }))
    .sort(
      (a, b) =>
        Number(b.user_id === viewerId) - Number(a.user_id === viewerId) ||
        Number(b.first_name !== null) - Number(a.first_name !== null) ||
        (a.first_name && b.first_name ? a.first_name.localeCompare(b.first_name) : 0),
    );

/** The members of the selected clinic, disabled ones included. */
export const useOrganizationMembers = () => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const { data } = useLiveSuspenseQuery(
    useMemo(() => createBuildOrganizationMembersQuery(organizationId), [organizationId]),
    'organization:members',
  );
  return useMemo(() => sortMembers(data, userId), [data, userId]);
};
