import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';

const permission = { on: 'team_members', action: 'read' } as const;

export function SuperadminTeamMembers() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen title="إدارة أعضاء الفريق" allowed={can(permission)} permission={permission}>
      {null}
    </SuperadminScreen>
  );
}
