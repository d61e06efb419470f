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
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

const pending = (): never => {
  throw new ApiError('NOT_FOUND');
};

export const signupReviewsRouter = router({
  list: operator('signupReviews.list')
    .input(listReviewsSchema)
    .query((): { data: SignupReviewRow[] } => pending()),
  get: operator('signupReviews.get')
    .input(reviewedUserSchema)
    .query((): SignupReviewCard => pending()),
  revealPatientSample: operator('signupReviews.revealPatientSample')
    .input(reviewedUserSchema)
    .mutation((): { sample: string[] } => pending()),
  rescore: operator('signupReviews.rescore')
    .input(reviewedUserSchema)
    .mutation((): void => pending()),
  clear: operator('signupReviews.clear')
    .input(clearReviewsSchema)
    .mutation((): ClearedReviews => pending()),
  ban: operator('signupReviews.ban')
    .input(banFromReviewSchema)
    .mutation((): BannedFromReview => pending()),
});
