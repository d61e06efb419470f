/*
 * Puts the search for a clinic's team into the superadmin frame, where the right to read team
 * members decides `allowed`, and one `refresh` object serves both the frame and the list inside
 * it.
 */
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { TeamMembersContent } from './TeamMembersContent';

const permission = { on: 'team_members', action: 'read' } as const;

/** Finds a clinic, and opens its list of members. */
export function SuperadminTeamMembers() {
  const can = usePlatformCan();
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  return (
    <SuperadminScreen title="إدارة أعضاء الفريق" allowed={can(permission)} permission={permission} refresh={refresh}>
      <TeamMembersContent refresh={refresh} />
    </SuperadminScreen>
  );
}
