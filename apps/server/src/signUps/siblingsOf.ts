import type { SiblingAccount } from '@quorvelane/superadmin-db/signUpReviews';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import type { Services } from '../services.ts';
import { isBanned } from '../sync/stream/isBanned.ts';
import { BURST_MS, BURST_SIZE, DAY_MS } from './readFacts.ts';
import { reviewsOf } from './reviews.ts';
import { type SignUpRow, signUpsOf } from './signUps.ts';

const MOST_SIBLINGS = 20;

/** What an account calls its first clinic. */
export const clinicNameOf = ({ rows, store }: Services, userId: string): string | null => {
  const [first] = clinicOpeningsOf(store).since(userId, '');
  return (first && rows.read('organizations', first.organization_id)?.name) ?? null;
};

/** By id, at most some hundred. */
const linkedTo = ({ store }: Services, userId: string): ReadonlyMap<string, SignUpRow> => {
  const signUps = signUpsOf(store);
  const signUp = signUps.find(userId);
  if (!signUp) return new Map();
  const sameBrowser = signUps.near('browser', signUp, BURST_MS);
  const linked = [
    ...signUps.withSameMailbox(signUp),
    ...signUps.near('address', signUp, DAY_MS),
    // Two strangers may well have the same telephone.
    ...(sameBrowser.length >= BURST_SIZE ? sameBrowser : []),
  ];
  return new Map(linked.map((other) => [other.account_id, other]));
};

/** Whether the one stands among the siblings of the other, or would if the list had room. */
export const areLinked = (services: Services, userId: string, otherId: string): boolean =>
  linkedTo(services, userId).has(otherId);

/**
 * Other accounts for the same mailbox, opened from the same address on the same day, or in a row with the same browser:
 * colleagues who share a line are among them. Those on which somebody has decided are left out.
 */
export const siblingsOf = (services: Services, userId: string): SiblingAccount[] => {
  const { rows, store } = services;
  const siblings: SiblingAccount[] = [];
  for (const [id, { email }] of linkedTo(services, userId)) {
    if (siblings.length === MOST_SIBLINGS) break;
    if (isBanned(rows, id) || reviewsOf(store).find(id)?.status === 'cleared') continue;
    siblings.push({ userId: id, organizationName: clinicNameOf(services, id), email });
  }
  return siblings;
};
