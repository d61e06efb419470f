import { useQueryClient } from '@tanstack/react-query';
import { type Href, useRouter } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useTRPC } from '#/library/signedIn/useTRPC';
import type { ReaderGender } from '#/library/user/gendered';
import { useNullableUser } from '#/library/user/userContext';
import { onboardingServicesMemory } from '#/records/services/publicServices/onboardingServicesMemory';
import { publicServicesPending } from '#/records/services/publicServices/publicServicesPending';
import { setPublicServicesInBackground } from '#/records/services/publicServices/setPublicServicesInBackground';
import { pause } from '#/utils/pause';
import { UserFacingError } from '#/utils/UserFacingError';
import { onboardingCopy } from '../onboardingCopy';
import { pendingHandoffs } from './pendingHandoffs';
import { forgetResourcesDrafts } from './resourcesDrafts';
import type { StoredProgress } from './setupProgress';
import { withRetry } from './withRetry';

/** The server's answer is awaited no longer: a weak connection must not keep users from a clinic that is set up. */
const SERVER_DEADLINE_MS = 5000;

const logger = createLogger('OnboardingSetup');

const succeeds = (call: () => Promise<unknown>, failure: string) =>
  withRetry(call).then(
    () => true,
    (error) => {
      logger.error(failure, error);
      return false;
    },
  );

/** Tells the server that the member has finished this clinic's first steps. */
export const completeMembership = (organizationId: string) =>
  succeeds(() => trpc.onboarding.completeMembership.mutate({ organizationId }), 'completeMembership failed');

const completeOnServer = async (organizationId: string) => {
  const [isAccountComplete] = await Promise.all([
    succeeds(() => trpc.account.completeOnboarding.mutate(), 'completeOnboarding failed'),
    completeMembership(organizationId),
  ]);
  return isAccountComplete;
};

type Finish = {
  organizationId: string;
  /** The page that opens then. */
  target: Href;
};

/** Ends the first steps, here and on the server, and opens the clinic. */
export const useFinishOnboarding = (gender: ReaderGender) => {
  const { db } = useSystem();
  const { userId, refetchProfile } = useNullableUser();
  const { onboarding } = useTRPC();
  const queries = useQueryClient();
  const router = useRouter();

  const markCompletedLocally = async (organizationId: string) => {
    if (!userId) return false;
    const ofUser = await db.selectFrom('user_preferences').where('user_id', '=', userId).select('id').execute();
    if (ofUser.length === 0) return false;
    await db
      .updateTable('user_preferences')
      .set({
        onboarding_completed: 1,
        setup_progress: JSON.stringify({ organizationId, place: 'over' } satisfies StoredProgress),
        updated_at: new Date().toISOString(),
      })
      .where('user_id', '=', userId)
      .execute();
    return true;
  };

  return async ({ organizationId, target }: Finish) => {
    const isMarked = await markCompletedLocally(organizationId).catch((error) => {
      logger.error('marking onboarding completed locally failed', error);
      return false;
    });
    const answer = completeOnServer(organizationId);
    const isComplete = isMarked ? await Promise.race([answer, pause(SERVER_DEADLINE_MS)]) : await answer;
    if (!isMarked && !isComplete) throw new UserFacingError(onboardingCopy(gender).finishFailed);

    if (userId) {
      const wish = publicServicesPending.get(userId, organizationId);
      // Called before `onboardingServicesMemory` is cleared, from which it reads.
      if (wish) void setPublicServicesInBackground(organizationId, wish.hidden, { userId });
      onboardingServicesMemory.clear(userId, organizationId);
      pendingHandoffs.clear(userId);
    }
    forgetResourcesDrafts();
    // The cached state would lead back here.
    void queries.resetQueries(onboarding.state.queryFilter());
    refetchProfile();
    // Replaces the page, so that "back" doesn't lead into the first steps.
    router.replace(target);
  };
};
