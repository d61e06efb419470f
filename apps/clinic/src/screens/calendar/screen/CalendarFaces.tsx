import { type ReactNode, useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildOrganizationMembersQuery } from '#/library/user/queries';
import { BlockAvatarsProvider } from '#/records/team/BlockDoctorAvatar';

/** Knows the faces of all members, on whichever page they come into sight. */
export function CalendarFaces({ children }: { children: ReactNode }) {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildOrganizationMembersQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'organization:members');
  const userIds = useMemo(() => (data ?? []).flatMap(({ user_id }) => user_id ?? []), [data]);
  return <BlockAvatarsProvider userIds={userIds}>{children}</BlockAvatarsProvider>;
}
