import type { Ability } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { type InviteAccess, inviteAccess } from '../codeState';

const INVITE: Ability = { on: 'team_members', action: 'add' };

/** `ok` says whether the user can invite people now, and `access` whether they have the permission to. */
export const useInviteAbility = (): { ok: boolean; access: InviteAccess } => {
  const { ok, reasons } = useCan(INVITE);
  const checker = usePermissionChecker();
  return { ok, access: inviteAccess(reasons, checker?.can(INVITE) ?? null) };
};
