import { describeRoleChangePolicy, type RoleChangePolicy } from '@quorvelane/domain/teamPolicies';
import { useMemo } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useOrganizationPermissionOverrides } from '#/library/permissions/useOrganizationPermissionOverrides';
import { useOrganization } from '#/library/user/organizationContext';
import { useNullableUser } from '#/library/user/userContext';

export type RoleChangeTarget = {
  /** The id of the membership, a row of `user_organization_associations`. */
  uoaId: string;
  targetUserId: string;
  targetRoles: readonly string[];
};

/** Which roles the user may give to a member of the open clinic; null while that is loading. */
export const useRoleChangePolicy = ({ uoaId, targetUserId, targetRoles }: RoleChangeTarget) => {
  const { userId } = useNullableUser();
  const { organizationId } = useOrganization();
  const checker = usePermissionChecker();
  // Reads the overrides of all members, which the list behind the form has loaded already.
  const overrides = useOrganizationPermissionOverrides().get(targetUserId);
  return useMemo((): (RoleChangePolicy & { organizationId: string }) | null => {
    if (!userId || !checker) return null;
    const policy = describeRoleChangePolicy({
      organizationId,
      target: {
        roles: targetRoles,
        userId: targetUserId,
        userOrganizationAssociationId: uoaId,
        currentOverrides: overrides ?? [],
      },
      // Ignores the lock of a clinic that is due for deletion: another owner can still be named, who may save it.
      actor: { userId, checker: checker.withoutOrgLock() },
    });
    return { ...policy, organizationId };
  }, [userId, organizationId, checker, overrides, uoaId, targetUserId, targetRoles]);
};
