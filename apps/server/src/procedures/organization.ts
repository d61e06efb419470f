import { createOrganizationInput } from '../onboarding/createOrganizationInput.ts';
import { openClinic } from '../onboarding/openClinic.ts';
import { router, signedIn } from './base.ts';

export const organizationRouter = router({
  create: signedIn
    .input(createOrganizationInput)
    .mutation(({ ctx, input }) => ({ organizationId: openClinic(ctx.services, ctx.session.userId, input) })),
});
