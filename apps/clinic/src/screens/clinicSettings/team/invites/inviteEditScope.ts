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
 * What the viewer may change of an invitation. While their rights are unknown nothing is refused: the server judges. Who
 * joins can still save a clinic that is due for deletion, so its lock doesn't count.
 */
export const inviteEditScope = ({ actorUserId, checker, ...invite }: Context): InviteEditScope =>
  actorUserId && checker ? scopeOf({ ...invite, actorUserId, checker: checker.withoutOrgLock() }) : 'full';
