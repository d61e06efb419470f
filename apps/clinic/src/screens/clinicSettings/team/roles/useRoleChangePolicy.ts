import { describeRoleChangePolicy, type RoleChangePolicy } from '@quorvelane/domain/teamPolicies';
import { useMemo } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useOrganizationPermissionOverrides } from '#/library/permissions/useOrganizationPermissionOverrides';
import { useOrganization } from '#/library/user/organizationContext';
import { useNullableUser } from '#/library/user/userContext';

export type RoleChangeTarget = {
  /** The membership's id. */
  uoaId: string;
  targetUserId: string;
  targetRoles: readonly string[];
};

/** What may be made of a member, and in which clinic; null until it is known. */
export const useRoleChangePolicy = ({ uoaId, targetUserId, targetRoles }: RoleChangeTarget) => {
  const { userId } = useNullableUser();
  const { organizationId } = useOrganization();
  const checker = usePermissionChecker();
  // Those of all members: the list behind the form has read them already.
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
      // Naming another owner saves a clinic that is due for deletion.
      actor: { userId, checker: checker.withoutOrgLock() },
    });
    return { ...policy, organizationId };
  }, [userId, organizationId, checker, overrides, uoaId, targetUserId, targetRoles]);
};
