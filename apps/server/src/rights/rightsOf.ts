import {
  orgLockFromDeletionSchedule,
  PermissionChecker,
  permissionOf,
  type ResourceMap,
} from '@quorvelane/domain/permissions';
import type { Rows } from '../store/rows.ts';

export type MemberRights = {
  memberId: string;
  userId: string;
  organizationId: string;
  roles: string[];
  /** The clinic is due for deletion: hardly anything in it can be changed. */
  isLocked: boolean;
  /** The same checker as on the member's screens. */
  checker: PermissionChecker;
  /** `may('patients.view')`; false for what the clinic's lock forbids. */
  may(permission: string): boolean;
};

/** What a user may do in a clinic; undefined for everybody who is no active member of it. */
export const rightsOf = (rows: Rows, userId: string, organizationId: string): MemberRights | undefined => {
  const own = { user_id: userId, organization_id: organizationId };
  const membership = rows.find('user_organization_associations', { ...own, disabled_at: null })[0];
  if (!membership) return undefined;

  const organization = rows.read('organizations', organizationId);
  const resolved: ResourceMap = {};
  for (const { resource, action } of organization?.banned_at ? [] : rows.find('resolved_permissions', own)) {
    if (resource && action) resolved[resource] = { ...resolved[resource], [action]: true };
  }
  const roles = JSON.parse(membership.roles ?? '[]') as string[];
  const orgLock = orgLockFromDeletionSchedule(organization?.deletion_scheduled_for) ?? null;
  const memberId = membership.id;
  const checker = new PermissionChecker({ userId, orgId: organizationId, memberId, resolved, roles, orgLock });
  return {
    memberId,
    userId,
    organizationId,
    roles,
    isLocked: orgLock !== null,
    checker,
    may: (permission) => checker.can(permissionOf(permission)),
  };
};
