import { randomUUID } from 'node:crypto';
import { sortRoleSet } from '@quorvelane/domain/permissions/roles';
import { INVITE_SUPERSEDED_CLOSED_REASON } from '@quorvelane/domain/teamPolicies';
import { closedInvite } from '../invites/inviteChange.ts';
import { invitesFor } from '../invites/invitesFor.ts';
import { memberOnboardingsOf } from '../onboarding/memberOnboardings.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { changeMember, type MemberChange, type MemberPlace, type TeamActor } from './changeMember.ts';
import { removedMembershipsOf } from './removedMemberships.ts';

const IS_MEMBER = 'هذا المستخدم عضو في العيادة بالفعل.';
const IS_DISABLED = 'هذا المستخدم عضو في العيادة بالفعل، وعضويّته معطّلة. يمكن إعادة تفعيلها.';

/**
 * Makes a user a member without an invitation. Somebody who was removed before gets the same membership back, since the
 * clinic's records refer to it, with the new roles and nothing beyond them.
 */
export const addMember = (services: Services, actor: TeamActor, place: MemberPlace, roles: readonly string[]): void => {
  const { rows, store } = services;
  const own = { organization_id: place.organizationId, user_id: place.userId };
  store.transaction(() => {
    const [known] = rows.find('user_organization_associations', own);
    if (known && !removedMembershipsOf(store).has(known)) {
      throw new ApiError('CONFLICT', {}, known.disabled_at ? IS_DISABLED : IS_MEMBER);
    }
    const now = new Date().toISOString();
    const row = {
      created_at: now,
      ...known,
      ...own,
      roles: JSON.stringify(sortRoleSet(roles)),
      disabled_at: null,
      updated_at: now,
    };
    changeMember(services, actor, place, [
      { table: 'user_organization_associations', id: known?.id ?? randomUUID(), row },
      ...rows
        .find('permission_overrides', own)
        .map(({ id }): MemberChange => ({ table: 'permission_overrides', id, row: null })),
      ...invitesFor(services, place.userId)
        .filter(({ organization_id }) => organization_id === place.organizationId)
        .map((invite) => closedInvite(invite, INVITE_SUPERSEDED_CLOSED_REASON) as MemberChange),
    ]);
    const [preferences] = rows.find('user_preferences', { user_id: place.userId });
    // People who already work elsewhere, or have worked here, need no first steps.
    if (!known && !preferences?.onboarding_completed) memberOnboardingsOf(store).begin(own);
  });
};
