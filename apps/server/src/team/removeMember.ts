import { memberOnboardingsOf } from '../onboarding/memberOnboardings.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { StillInUseError } from '../sync/applyChange.ts';
import { changeMember, type MemberChange, type TeamActor } from './changeMember.ts';
import { isOnlyOwner, type Membership } from './owners.ts';
import { removedMembershipsOf } from './removedMemberships.ts';

/**
 * Takes a member out of the clinic. Whoever treated patients there stays in its records: their membership is kept,
 * disabled, and is the same one when they come back. A clinic always keeps an owner.
 */
export const removeMember = (services: Services, actor: TeamActor, membership: Membership): void => {
  const { rows, store } = services;
  const { id, organization_id, user_id } = membership;
  if (!organization_id || !user_id) return;
  if (isOnlyOwner(services, membership)) throw new ApiError('CONFLICT', {}, 'لا يمكن إزالة المالك الوحيد للعيادة.');
  const place = { organizationId: organization_id, userId: user_id };
  const table = 'user_organization_associations';

  store.transaction(() => {
    memberOnboardingsOf(store).forget({ organization_id, user_id });
    try {
      changeMember(services, actor, place, [
        { table, id, row: null },
        ...rows
          .find('permission_overrides', { organization_id, user_id })
          .map((override): MemberChange => ({ table: 'permission_overrides', id: override.id, row: null })),
      ]);
    } catch (error) {
      if (!(error instanceof StillInUseError)) throw error;
      const now = new Date().toISOString();
      const disabledAt = membership.disabled_at ?? now;
      const row = { ...membership, disabled_at: disabledAt, updated_at: now };
      if (!membership.disabled_at) changeMember(services, actor, place, [{ table, id, row }]);
      removedMembershipsOf(store).note(id, disabledAt);
    }
  });
};
