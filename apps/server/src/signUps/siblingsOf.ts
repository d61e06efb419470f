import { DAY_MS } from '@quorvelane/domain/durations';
import type { SiblingAccount } from '@quorvelane/superadmin-db/signUpReviews';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { isBanned } from '../operators/isBanned.ts';
import type { Services } from '../services.ts';
import { BURST_MS, BURST_SIZE } from './readFacts.ts';
import { reviewsOf } from './reviews.ts';
import { type SignUpRow, signUpsOf } from './signUps.ts';

const MOST_SIBLINGS = 20;

/** What an account calls its first clinic. */
export const clinicNameOf = ({ rows, store }: Services, userId: string): string | null => {
  const [first] = clinicOpeningsOf(store).since(userId, '');
  return (first && rows.read('organizations', first.organization_id)?.name) ?? null;
};

/** Those with the same browser, if they are many: two strangers may well have the same telephone. */
const sameBrowserAs = ({ store }: Services, signUp: SignUpRow): string[] => {
  const found = signUpsOf(store).near('browser', signUp, BURST_MS);
  return found.length >= BURST_SIZE ? found : [];
};

/** Whether the one stands among the siblings of the other, or would if the list had room. */
export const areLinked = (services: Services, userId: string, otherId: string): boolean => {
  const [one, other] = [userId, otherId].map((id) => signUpsOf(services.store).find(id));
  if (!one || !other) return false;
  const apartMs = Math.abs(Date.parse(one.created_at) - Date.parse(other.created_at));
  return (
    (one.mailbox !== null && one.mailbox === other.mailbox) ||
    (one.address !== null && one.address === other.address && apartMs <= DAY_MS) ||
    (one.browser === other.browser && apartMs <= BURST_MS && sameBrowserAs(services, one).length > 0)
  );
};

/**
 * Other accounts for the same mailbox, opened from the same address on the same day, or in a row with the same browser:
 * colleagues who share a line are among them. Those on which somebody has decided are left out.
 */
export const siblingsOf = (services: Services, userId: string): SiblingAccount[] => {
  const { accounts, rows, store } = services;
  const signUps = signUpsOf(store);
  const signUp = signUps.find(userId);
  if (!signUp) return [];
  const linked = new Set([
    ...signUps.withSameMailbox(signUp),
    ...signUps.near('address', signUp, DAY_MS),
    ...sameBrowserAs(services, signUp),
  ]);
  const siblings: SiblingAccount[] = [];
  for (const id of linked) {
    if (siblings.length === MOST_SIBLINGS) break;
    if (reviewsOf(store).statusOf(id) === 'cleared' || isBanned(rows, id)) continue;
    const email = accounts.findAccount({ id })?.email ?? null;
    siblings.push({ userId: id, organizationName: clinicNameOf(services, id), email });
  }
  return siblings;
};
