import { COLLEAGUE_ROLES } from '@quorvelane/domain/permissions';
import { canActorGrantRolesAsInvite } from '@quorvelane/domain/teamPolicies';
import { useMemo } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { forReader } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { INVITE_FORM_COPY, type InviteRoleOption } from '../inviteFormModel';

/** The roles for invitations, and which of them the user may assign. The server has the last word. */
export const useInviteRoleOptions = (organizationId: string | null | undefined) => {
  const checker = usePermissionChecker();
  const reader = useReaderGender();
  return useMemo(() => {
    // Ignores the lock of a clinic that is due for deletion, since a new member may still save it.
    const actor = checker && { checker: checker.withoutOrgLock() };
    const options = COLLEAGUE_ROLES.map((role): InviteRoleOption => {
      const isGrantable =
        !actor || !organizationId || canActorGrantRolesAsInvite({ organizationId, roles: [role], actor });
      if (isGrantable) return { role, enabled: true };
      return { role, enabled: false, reason: forReader(INVITE_FORM_COPY.roleExceedsInviter, reader) };
    });
    return { options, noRoleAssignable: options.every(({ enabled }) => !enabled) };
  }, [checker, organizationId, reader]);
};
