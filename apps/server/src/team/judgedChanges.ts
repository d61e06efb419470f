import { type MemberRole, parseRoles, sortRoleSet } from '@quorvelane/domain/permissions';
import {
  explainStatusRefusal,
  getAssignableRoleSetCandidates,
  type RoleChangeContext,
  validateRoleChange,
} from '@quorvelane/domain/teamPolicies';
import { ApiError } from '../procedures/ApiError.ts';
import type { MemberRights } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { changeMember } from './changeMember.ts';
import { setMemberDisabled } from './setMemberDisabled.ts';
import { withholdDependents } from './withholdDependents.ts';

/** A member's current rows, and the context by which a change to them is judged. */
const readMember = ({ rows }: Services, actor: MemberRights, membershipId: string) => {
  const { organizationId: organization_id } = actor;
  const membership = rows.find('user_organization_associations', { id: membershipId, organization_id })[0];
  if (!membership?.user_id) throw new ApiError('NOT_FOUND');
  const { user_id: userId } = membership;
  const overrides = rows.find('permission_overrides', { organization_id, user_id: userId });
  const context: RoleChangeContext = {
    organizationId: organization_id,
    target: {
      roles: parseRoles(membership.roles),
      userId,
      userOrganizationAssociationId: membership.id,
      currentOverrides: overrides,
    },
    // Ignores the lock of a clinic that is due for deletion: naming another owner can still save it.
    actor: { userId: actor.userId, checker: actor.checker.withoutOrgLock() },
  };
  return { membership, overrides, context };
};

/** Gives a member other roles, if the colleague who does it may. */
export const setRolesAs = (
  services: Services,
  actor: MemberRights,
  membershipId: string,
  wanted: readonly MemberRole[],
): void => {
  const { membership, overrides, context } = readMember(services, actor, membershipId);
  const { target } = context;
  const roles = sortRoleSet(wanted);
  // Comes first: the answer to an earlier call may have been lost, and nobody changes the roles of who is an owner.
  if (String(roles) === String(sortRoleSet(target.roles))) return;
  const roleChangeReason = validateRoleChange(context, roles);
  if (roleChangeReason) throw new ApiError('FORBIDDEN', { roleChangeReason });
  const candidates = getAssignableRoleSetCandidates(target.roles).map(String);
  if (!candidates.includes(String(roles))) throw new ApiError('BAD_REQUEST');
  if (membership.disabled_at) throw new ApiError('CONFLICT', { roleChangeReason: 'MEMBER_INACTIVE' });

  const row = { ...membership, roles: JSON.stringify(roles), updated_at: new Date().toISOString() };
  const place = { organizationId: actor.organizationId, userId: target.userId };
  changeMember(services, actor, place, [
    { table: 'user_organization_associations', id: membership.id, row },
    ...withholdDependents(place, roles, overrides),
  ]);
};

/** Closes the clinic to a member, or opens it again, if the colleague who does it may. */
export const setDisabledAs = (
  services: Services,
  actor: MemberRights,
  membershipId: string,
  disabled: boolean,
): void => {
  if (!actor.may('team_members.delete')) throw new ApiError('FORBIDDEN');
  const { membership, context } = readMember(services, actor, membershipId);
  const refusal = explainStatusRefusal(context, disabled);
  if (refusal) throw new ApiError('FORBIDDEN', {}, refusal);
  setMemberDisabled(services, actor, membership, disabled);
};
