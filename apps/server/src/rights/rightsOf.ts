import { isLockedByOrg, orgLockFromDeletionSchedule } from '@quorvelane/domain/permissions';
import type { Rows } from '../store/rows.ts';

export type MemberRights = {
  memberId: string;
  userId: string;
  organizationId: string;
  roles: string[];
  /** The clinic is due for deletion: hardly anything in it can be changed. */
  isLocked: boolean;
  /** `may('patients.view')`; false for what the clinic's lock forbids. */
  may(permission: string): boolean;
};

/** What a user may do in a clinic; undefined for everybody who is no active member of it. */
export const rightsOf = (rows: Rows, userId: string, organizationId: string): MemberRights | undefined => {
  const membership = rows.find('user_organization_associations', {
    user_id: userId,
    organization_id: organizationId,
    disabled_at: null,
  })[0];
  if (!membership) return undefined;

  const organization = rows.read('organizations', organizationId);
  const lock = orgLockFromDeletionSchedule(organization?.deletion_scheduled_for);
  const granted = new Set(
    organization?.banned_at
      ? []
      : rows
          .find('resolved_permissions', { user_id: userId, organization_id: organizationId })
          .map((pair) => `${pair.resource}.${pair.action}`),
  );
  return {
    memberId: membership.id,
    userId,
    organizationId,
    roles: JSON.parse(membership.roles ?? '[]') as string[],
    isLocked: lock !== undefined,
    may: (permission) => {
      const [on = '', action = ''] = permission.split('.');
      return granted.has(permission) && !isLockedByOrg(lock, { on, action });
    },
  };
};
