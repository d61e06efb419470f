import {
  type AppReviewPreview,
  type AppReviewSet,
  appReviewSetIdSchema,
  type CreatedAppReviewSet,
  createAppReviewSetSchema,
  previewAppReviewSetSchema,
  type RotatedAppReviewPassword,
  revokeAppReviewSetSchema,
  rotateAppReviewPasswordSchema,
} from '@quorvelane/superadmin-db/appReview';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

const pending = (): never => {
  throw new ApiError('NOT_FOUND');
};

export const appReviewRouter = router({
  list: operator('appReview.list').query((): AppReviewSet[] => pending()),
  get: operator('appReview.get')
    .input(appReviewSetIdSchema)
    .query((): AppReviewSet => pending()),
  preview: operator('appReview.preview')
    .input(previewAppReviewSetSchema)
    .query((): AppReviewPreview => pending()),
  createSet: operator('appReview.createSet')
    .input(createAppReviewSetSchema)
    .mutation((): Promise<CreatedAppReviewSet> => pending()),
  rotatePassword: operator('appReview.rotatePassword')
    .input(rotateAppReviewPasswordSchema)
    .mutation((): Promise<RotatedAppReviewPassword> => pending()),
  revoke: operator('appReview.revoke')
    .input(revokeAppReviewSetSchema)
    .mutation((): void => pending()),
});
