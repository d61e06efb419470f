import { keepOwnWayIn } from '../auth/keepOwnWayIn.ts';
import { createOrganizationInput } from '../onboarding/createOrganizationInput.ts';
import { openClinic } from '../onboarding/openClinic.ts';
import { isForInvited, isInvited } from '../signUps/invitedOnly.ts';
import { ApiError } from './ApiError.ts';
import { router, signedIn } from './base.ts';

const FOR_INVITED = 'هذا الخادم مخصّص لعيادة قائمة. يمكن الانضمام إليها بدعوة منها.';

export const organizationRouter = router({
  create: signedIn.input(createOrganizationInput).mutation(({ ctx: { services, session }, input }) =>
    services.store.transaction(() => {
      const { userId } = session;
      const memberships = services.rows.find('user_organization_associations', { user_id: userId });
      const isFirst = memberships.length === 0;
      // Whoever opened an account before the first clinic was founded is a stranger, too, and so is who was taken out of it.
      const isInside =
        memberships.some(({ disabled_at }) => !disabled_at) ||
        isInvited(services.rows, services.accounts.provenContactsOf(userId));
      if (!isInside && isForInvited(services)) throw new ApiError('FORBIDDEN', {}, FOR_INVITED);
      const organizationId = openClinic(services, userId, input);
      // Only for the first clinic: an owner has come to rely on all that leads to it.
      if (isFirst) keepOwnWayIn(services, session);
      return { organizationId };
    }),
  ),
});
