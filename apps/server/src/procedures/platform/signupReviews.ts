/*
 * Serves the console's review of doubtful sign-ups: the list by status, one account's card, the
 * patients' names on request, a new score, and the decision to clear or ban. The procedures for a
 * single account first pass `requireReviewed`, which hides accounts that were never listed.
 * Clearing and banning take several accounts at once and are handed to `clearReviews` and
 * `banReviewed` together with the calling operator. A review goes by its account's id, which is
 * why `id` and `userId` are equal in rows and cards.
 */
import {
  type BannedFromReview,
  banFromReviewSchema,
  type ClearedReviews,
  clearReviewsSchema,
  listReviewsSchema,
  reviewedUserSchema,
  type SignupReviewCard,
  type SignupReviewRow,
} from '@quorvelane/superadmin-db/signUpReviews';
import { clinicOpeningsOf } from '../../onboarding/clinicOpenings.ts';
import { showPhone } from '../../operators/findPeople.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import type { Services } from '../../services.ts';
import { banReviewed, clearReviews } from '../../signUps/decide.ts';
import { readPatientNames } from '../../signUps/readContent.ts';
import { reviewsOf } from '../../signUps/reviews.ts';
import { scoreAccount } from '../../signUps/scoreAccounts.ts';
import { clinicNameOf, siblingsOf } from '../../signUps/siblingsOf.ts';
import { signUpsOf } from '../../signUps/signUps.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

/** Only accounts that were on the list: the others are nobody's business here. */
const requireReviewed = ({ accounts, store }: Services, userId: string) => {
  // A review may be missing, or be stored with status null because the account was scored and not
  // found doubtful. Both end in the same NOT_FOUND as a missing sign-up, so the answer does not
  // tell them apart.
  const review = reviewsOf(store).find(userId);
  const signUp = signUpsOf(store).find(userId);
  if (!review?.status || !signUp) throw new ApiError('NOT_FOUND');
  // `status` is returned by itself because the check above has narrowed it to a value that is not
  // null.
  return { review, status: review.status, signUp, account: accounts.requireAccount(userId) };
};

export const signupReviewsRouter = router({
  list: operator('signupReviews.list')
    .input(listReviewsSchema)
    .query(({ ctx: { services }, input: { status } }): { data: SignupReviewRow[] } => ({
      data: reviewsOf(services.store)
        .list(status)
        .map(({ account_id: id, email, clinic, band, headline }) => ({
          id,
          userId: id,
          email,
          organizationName: clinic,
          band,
          headline,
        })),
    })),
  get: operator('signupReviews.get')
    .input(reviewedUserSchema)
    .query(({ ctx: { services }, input: { userId } }): SignupReviewCard => {
      const { review, status, signUp, account } = requireReviewed(services, userId);
      return {
        id: userId,
        userId,
        email: account.email,
        organizationName: clinicNameOf(services, userId),
        band: review.band,
        headline: review.headline,
        status,
        phone: showPhone(account.phone),
        signedUpAt: new Date(signUp.created_at),
        scoredAt: new Date(review.scored_at),
        trigger: review.trigger,
        gateDecision: signUp.decision,
        // Once it is decided, nobody needs the patients' names any more.
        signals: status === 'pending' ? review.signals : review.signals.map(({ detail: _, ...signal }) => signal),
        siblings: siblingsOf(services, userId),
      };
    }),
  revealPatientSample: operator('signupReviews.revealPatientSample')
    .input(reviewedUserSchema)
    .mutation(({ ctx: { services, operator: caller }, input: { userId } }): { sample: string[] } => {
      const { store } = services;
      // Check, reading and note share one transaction: if the note cannot be written, the call
      // fails and no names are handed out.
      return store.transaction(() => {
        // Names are shown while the decision is open. A cleared or banned account answers like an
        // unknown one.
        if (requireReviewed(services, userId).status !== 'pending') throw new ApiError('NOT_FOUND');
        const clinics = clinicOpeningsOf(store).since(userId, '');
        const sample = readPatientNames(
          store,
          clinics.map(({ organization_id }) => organization_id),
        );
        // The history keeps who asked, about whom, and how many names were shown, for example 8,
        // but not the names themselves.
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'signupReviews.revealPatientSample',
          target: userId,
          reason: null,
          details: { names: sample.length },
        });
        return { sample };
      });
    }),
  rescore: operator('signupReviews.rescore')
    .input(reviewedUserSchema)
    .mutation(async ({ ctx: { services }, input: { userId }, signal }): Promise<void> => {
      const { signUp } = requireReviewed(services, userId);
      // A call may come without a signal; scoring then gets one that never aborts. The new score
      // is not returned, so the console has to fetch the card again.
      await scoreAccount(services, signUp, 'manual', new Date(), signal ?? new AbortController().signal);
    }),
  clear: operator('signupReviews.clear')
    .input(clearReviewsSchema)
    .mutation(
      ({ ctx: { services, operator: caller }, input }): Promise<ClearedReviews> =>
        clearReviews(services, caller, input),
    ),
  ban: operator('signupReviews.ban')
    .input(banFromReviewSchema)
    .mutation(
      ({ ctx: { services, operator: caller }, input }): Promise<BannedFromReview> =>
        banReviewed(services, caller, input),
    ),
});
