import { PermissionChecker, permissionOf, resolvePermissions } from '@quorvelane/domain/permissions';
import type { MemberRole } from '@quorvelane/domain/permissions/roles';

/** What "rana" may do in the clinic "clinic" by her roles, but for what is denied to her, as "patients.add". */
export const permissionCheckerOf = (roles: readonly MemberRole[], denied: readonly string[] = [], isLocked = false) => {
  const overrides = denied.map((key) => ({ organization_id: 'clinic', ...permissionOf(key), effect: 'deny' }));
  const { byOrg } = resolvePermissions({
    memberships: [{ organization_id: 'clinic', user_organization_association_id: 'm', roles }],
    overrides,
    mfaState: { enabled: false, aal: 'aal2' },
  });
  return new PermissionChecker({
    userId: 'rana',
    orgId: 'clinic',
    memberId: 'm',
    resolved: byOrg.clinic ?? {},
    roles,
    orgLock: isLocked ? { code: 'pending_deletion', scheduledFor: Date.UTC(2027, 0, 1) } : null,
  });
};
