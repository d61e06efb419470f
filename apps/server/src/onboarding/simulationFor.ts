import type { Enum } from '@quorvelane/domain/enums';
import { reviewSetsOf } from '../appReview/reviewSets.ts';
import { copiedPeopleOf } from '../clone/copiedPeople.ts';
import type { Store } from '../store/store.ts';

/** What a clinic is that this user opens: a made-up person's is as little real as those they were made for. */
export const simulationFor = (store: Store, userId: string): Enum<'organization_simulation'> => {
  if (reviewSetsOf(store).hasUser(userId)) return 'app_review';
  return copiedPeopleOf(store).has(userId) ? 'copy' : 'none';
};
