import { keepOwnWayIn } from '../auth/keepOwnWayIn.ts';
import { createOrganizationInput } from '../onboarding/createOrganizationInput.ts';
import { openClinic } from '../onboarding/openClinic.ts';
import { router, signedIn } from './base.ts';

export const organizationRouter = router({
  create: signedIn.input(createOrganizationInput).mutation(({ ctx: { services, session }, input }) =>
    services.store.transaction(() => {
      const organizationId = openClinic(services, session.userId, input);
      keepOwnWayIn(services, session);
      return { organizationId };
    }),
  ),
});
