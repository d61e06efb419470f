import { describeRoleChangePolicy, type RoleChangePolicy } from '@quorvelane/domain/teamPolicies';
import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '../../../../library/data/liveQueries';
import { createBuildOrganizationPermissionOverridesQuery } from '../../../../library/permissions/createBuildOrganizationPermissionOverridesQuery';
import { usePermissionChecker } from '../../../../library/permissions/permissionChecker';
import { useNullableOrganization } from '../../../../library/user/organizationContext';
import { useNullableUser } from '../../../../library/user/userContext';

export type RoleChangeTarget = {
  /** The membership's id. */
  uoaId: string;
  targetUserId: string;
  targetRoles: readonly string[];
};

/** What may be made of a member, and in which clinic; null until it is known. */
export const useRoleChangePolicy = ({ uoaId, targetUserId, targetRoles }: RoleChangeTarget) => {
  const { userId } = useNullableUser();
  const { organizationId } = useNullableOrganization();
  const checker = usePermissionChecker();
  const { data: overrides } = useLiveQuery(
    useMemo(
      () => (organizationId ? createBuildOrganizationPermissionOverridesQuery(organizationId) : skipToken),
      [organizationId],
    ),
    'organization:permission-overrides',
  );
  return useMemo((): (RoleChangePolicy & { organizationId: string }) | null => {
    if (!userId || !organizationId || !checker || !overrides) return null;
    const policy = describeRoleChangePolicy({
      organizationId,
      target: {
        roles: targetRoles,
        userId: targetUserId,
        userOrganizationAssociationId: uoaId,
        currentOverrides: overrides.filter(({ user_id }) => user_id === targetUserId),
      },
      // Naming another owner saves a clinic that is due for deletion.
      actor: { userId, checker: checker.withoutOrgLock() },
    });
    return { ...policy, organizationId };
  }, [userId, organizationId, checker, overrides, uoaId, targetUserId, targetRoles]);
};
