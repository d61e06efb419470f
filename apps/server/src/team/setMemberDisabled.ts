import { memberOnboardingsOf } from '../onboarding/memberOnboardings.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { changeMember, type TeamActor } from './changeMember.ts';
import { isOnlyOwner, type Membership } from './owners.ts';

/**
 * Closes the clinic to a member, or opens it again; a second call changes nothing. Whether the actor may do it is for
 * the caller to judge. A clinic always keeps an owner.
 */
export const setMemberDisabled = (
  services: Services,
  actor: TeamActor,
  membership: Membership,
  disabled: boolean,
): void => {
  const { accounts, rows } = services;
  const { id, organization_id, user_id, disabled_at } = membership;
  if (!organization_id || !user_id || disabled === (disabled_at !== null)) return;
  if (disabled && isOnlyOwner(services, membership)) {
    throw new ApiError('CONFLICT', {}, 'لا يمكن تعطيل المالك الوحيد للعيادة.');
  }
  // Most members of a disguised copy never had an account.
  const hadAccount = rows.read('organizations', organization_id)?.simulation !== 'copy';
  if (!disabled && hadAccount && !accounts.findAccount({ id: user_id })) {
    // An owner who can't sign in would count as one who stays, while the last real one leaves.
    throw new ApiError('CONFLICT', {}, 'حُذف حساب هذا العضو، فلا يمكن تفعيله. يمكن دعوته من جديد بحساب آخر.');
  }
  const now = new Date().toISOString();
  const row = { ...membership, disabled_at: disabled ? now : null, updated_at: now };
  services.store.transaction(() => {
    changeMember(services, actor, { organizationId: organization_id, userId: user_id }, [
      { table: 'user_organization_associations', id, row },
    ]);
    memberOnboardingsOf(services.store).forget({ organization_id, user_id });
  });
};
