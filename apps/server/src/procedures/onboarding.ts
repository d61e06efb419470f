import { memberOnboardingsOf } from '../onboarding/memberOnboardings.ts';
import { onboardingState } from '../onboarding/onboardingState.ts';
import { hasOwnServices, showPublicServices } from '../onboarding/publicServices.ts';
import { member, router, signedIn } from './base.ts';

/** The first steps of people in their clinics. */
export const onboardingRouter = router({
  state: signedIn.query(({ ctx }) => onboardingState(ctx.services, ctx.session.userId)),

  completeMembership: member().mutation(({ ctx, input }) => {
    memberOnboardingsOf(ctx.services.store).finish({
      organization_id: input.organizationId,
      user_id: ctx.session.userId,
    });
  }),

  /** `hidden` is false as long as the clinic would be left without services: its own may still be on their way. */
  hidePublicServices: member('treatment_types.edit').mutation(({ ctx, input: { organizationId } }) => {
    const hidden = hasOwnServices(ctx.services, organizationId);
    if (hidden) showPublicServices(ctx.services, ctx.session.userId, organizationId, false);
    return { hidden };
  }),

  showPublicServices: member('treatment_types.edit').mutation(({ ctx, input: { organizationId } }) => {
    showPublicServices(ctx.services, ctx.session.userId, organizationId, true);
    return { shown: true };
  }),
});
