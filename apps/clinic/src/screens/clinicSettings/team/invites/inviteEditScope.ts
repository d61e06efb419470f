import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { inviteEditScope as scopeOf } from '@quorvelane/domain/permissions/invitePolicy';
import type { PermissionFormValues } from '@quorvelane/domain/permissions/validateDiff';

export type InviteEditScope = ReturnType<typeof scopeOf>;

type Context = {
  organizationId: string;
  actorUserId: string | null;
  checker: PermissionChecker | null;
  roles: readonly string[];
  savedFormValues: PermissionFormValues | null;
};

/**
 * What the user may change in an invitation. Nothing is refused while permissions are loading: the server decides.
 * The lock of a clinic that is due for deletion doesn't count, since a new member may still save it.
 */
export const inviteEditScope = ({ actorUserId, checker, ...invite }: Context): InviteEditScope =>
  actorUserId && checker ? scopeOf({ ...invite, actorUserId, checker: checker.withoutOrgLock() }) : 'full';
