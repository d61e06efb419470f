import { keepOwnWayIn } from '../auth/keepOwnWayIn.ts';
import { createOrganizationInput } from '../onboarding/createOrganizationInput.ts';
import { openClinic } from '../onboarding/openClinic.ts';
import { router, signedIn } from './base.ts';

export const organizationRouter = router({
  create: signedIn.input(createOrganizationInput).mutation(({ ctx: { services, session }, input }) =>
    services.store.transaction(() => {
      const { userId } = session;
      const isFirst = services.rows.find('user_organization_associations', { user_id: userId }).length === 0;
      const organizationId = openClinic(services, userId, input);
      // Only for the first clinic: an owner has come to rely on all that leads to it.
      if (isFirst) keepOwnWayIn(services, session);
      return { organizationId };
    }),
  ),
});
