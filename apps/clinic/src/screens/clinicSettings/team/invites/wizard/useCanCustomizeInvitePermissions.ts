import type { PermissionPredicate } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';

const NEEDED: readonly PermissionPredicate[] = [
  { on: 'team_members', action: 'read' },
  { on: 'team_member_permissions', action: 'read' },
  { on: 'team_member_permissions', action: 'write' },
];

/** Whether the user may change an invitation's permissions from those of its role. */
export const useCanCustomizeInvitePermissions = () => {
  const checker = usePermissionChecker()?.withoutOrgLock();
  return checker !== undefined && NEEDED.every((permission) => checker.can(permission));
};
