import { parseRoles } from '@quorvelane/domain/permissions';
import {
  extractInviteFormValues,
  type InviteContext,
  judgeSavedInviteGrants,
  type PermissionFormValues,
} from '@quorvelane/domain/teamPolicies';
import { type MemberRights, rightsOf } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import type { Invite } from './invitesFor.ts';

/** A clinic that is due for deletion can still be saved by inviting somebody: its lock doesn't count here. */
export const inviteContext = (
  { organizationId, userId, checker }: MemberRights,
  roles: readonly string[],
): InviteContext => ({ organizationId, actorUserId: userId, checker: checker.withoutOrgLock(), roles });

/** Whether the user could make the invitation today, with these permissions or, by default, with its present ones. */
export const mayGrant = (
  { rows }: Pick<Services, 'rows'>,
  userId: string | null,
  { organization_id, roles, metadata }: Invite,
  formValues: PermissionFormValues | null = extractInviteFormValues(metadata),
): boolean => {
  const rights = userId && organization_id ? rightsOf(rows, userId, organization_id) : undefined;
  if (!rights?.may('team_members.add')) return false;
  return judgeSavedInviteGrants({ ...inviteContext(rights, parseRoles(roles)), formValues }).ok;
};
