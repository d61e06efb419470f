import type { SiblingAccount } from '@quorvelane/superadmin-db/signUpReviews';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import type { Services } from '../services.ts';
import { isBanned } from '../sync/stream/isBanned.ts';
import { BURST_MS, DAY_MS } from './readFacts.ts';
import { reviewsOf } from './reviews.ts';
import { signUpsOf } from './signUps.ts';

const MOST_SIBLINGS = 20;

/** What an account calls its first clinic. */
export const clinicNameOf = ({ rows, store }: Services, userId: string): string | null => {
  const [first] = clinicOpeningsOf(store).since(userId, '');
  return (first && rows.read('organizations', first.organization_id)?.name) ?? null;
};

/**
 * Other accounts for the same mailbox, opened from the same address on the same day, or with the same browser within
 * minutes: colleagues who share a line are among them. Those on which somebody has decided are left out.
 */
export const siblingsOf = (services: Services, userId: string): SiblingAccount[] => {
  const { rows, store } = services;
  const signUps = signUpsOf(store);
  const signUp = signUps.find(userId);
  if (!signUp) return [];
  const linked = [
    ...signUps.withSameMailbox(signUp),
    ...signUps.near('address', signUp, DAY_MS),
    ...signUps.near('browser', signUp, BURST_MS),
  ];
  const siblings: SiblingAccount[] = [];
  for (const [id, { email }] of new Map(linked.map((other) => [other.account_id, other]))) {
    if (siblings.length === MOST_SIBLINGS) break;
    if (isBanned(rows, id) || reviewsOf(store).find(id)?.status === 'cleared') continue;
    siblings.push({ userId: id, organizationName: clinicNameOf(services, id), email });
  }
  return siblings;
};
