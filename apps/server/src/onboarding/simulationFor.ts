import type { Enum } from '@quorvelane/domain/enums';
import { reviewSetsOf } from '../appReview/reviewSets.ts';
import { copiedPeopleOf } from '../clone/copiedPeople.ts';
import type { Store } from '../store/store.ts';

/** The kind of a clinic that this user opens: one of a made-up person is no more real than the clinics of their set. */
export const simulationFor = (store: Store, userId: string): Enum<'organization_simulation'> => {
  if (reviewSetsOf(store).hasUser(userId)) return 'app_review';
  return copiedPeopleOf(store).has(userId) ? 'copy' : 'none';
};
