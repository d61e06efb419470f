/*
 * Carries out what operators decide on accounts under review: they are cleared as real, or banned.
 * Both ways run through `decideEach`, which checks the operator's right and sorts the outcomes
 * into decided and failed, while the callback it is given handles one account in a transaction of
 * its own. `refuse` throws the `ApiError` whose message ends up beside the failed account.
 */
import { setImmediate } from 'node:timers/promises';
import type { BanReason } from '@quorvelane/superadmin-db/bans';
import type { BannedFromReview, ClearedReviews } from '@quorvelane/superadmin-db/signUpReviews';
import { banUser } from '../operators/bans.ts';
import { demandBannable } from '../operators/demandBannable.ts';
import { platformHistoryOf } from '../operators/platformHistory.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Operator } from '../procedures/base.ts';
import type { Services } from '../services.ts';
import { reviewsOf } from './reviews.ts';
import { areLinked } from './siblingsOf.ts';

const refuse = (message: string): never => {
  throw new ApiError('CONFLICT', {}, message);
};

/**
 * Tells the two earlier decisions apart, so that the operator reads which one stands. An account
 * with another status, or none, passes.
 */
const refuseDecided = ({ store }: Services, userId: string): void => {
  const status = reviewsOf(store).statusOf(userId);
  if (status === 'banned') refuse('حُظر هذا الحساب من قبل.');
  if (status === 'cleared') refuse('تقرّر من قبل أن هذا الحساب ليس سبام.');
};

/**
 * Decides on each account by itself: a refusal for one of them holds up none of the others. In between, everybody else
 * is served.
 */
const decideEach = async (caller: Operator, userIds: readonly string[], decide: (userId: string) => void) => {
  const decided: string[] = [];
  const failed: { userId: string; message: string }[] = [];
  // An id named twice is taken once; otherwise the second round would refuse it as decided
  // already.
  for (const userId of new Set(userIds)) {
    await setImmediate();
    // Asked anew for each account, as the right may be gone after the pause. It stands outside the
    // `try`: losing it ends the whole run instead of failing one account.
    caller.demand({ on: 'signup_reviews', action: 'decide' });
    try {
      decide(userId);
      decided.push(userId);
    } catch (error) {
      // Anything but a refusal ends the run, and the accounts decided before it stay decided.
      if (!(error instanceof ApiError)) throw error;
      failed.push({ userId, message: error.message });
    }
  }
  return { decided, failed };
};

/** The accounts are real ones: no score brings them back to the list. */
export const clearReviews = async (
  services: Services,
  caller: Operator,
  { userIds, note }: { userIds: readonly string[]; note: string },
): Promise<ClearedReviews> => {
  const { store } = services;
  const { decided: cleared, failed } = await decideEach(caller, userIds, (userId) =>
    store.transaction(() => {
      refuseDecided(services, userId);
      if (!reviewsOf(store).change(userId, { from: 'pending', to: 'cleared' })) refuse('هذا الحساب ليس قيد المراجعة.');
      platformHistoryOf(store).note({
        actor_id: caller.userId,
        action: 'signupReviews.clear',
        target: userId,
        reason: null,
        details: { note },
      });
    }),
  );
  return { cleared, failed };
};

/**
 * Bans accounts under review with their clinics, and those among their siblings that are named too. Who may decide on
 * reviews may ban nobody else by it.
 */
export const banReviewed = async (
  services: Services,
  caller: Operator,
  { userIds, ...ban }: { userIds: readonly string[]; reason: BanReason; note: string },
): Promise<BannedFromReview> => {
  const { store } = services;
  const reviews = reviewsOf(store);
  // Read before the first ban: an account banned in this run is no longer pending, yet its
  // siblings further down the list must still be reachable through it.
  const pending = userIds.filter((userId) => reviews.statusOf(userId) === 'pending');
  const isReachable = (userId: string) =>
    pending.includes(userId) || pending.some((reviewed) => areLinked(services, reviewed, userId));
  const { decided: banned, failed } = await decideEach(caller, userIds, (userId) =>
    store.transaction(() => {
      demandBannable(services, caller, userId);
      refuseDecided(services, userId);
      if (!isReachable(userId)) refuse('هذا الحساب ليس قيد المراجعة.');
      banUser(services, userId, { ...ban, actorId: caller.userId });
      reviews.change(userId, { from: null, to: 'banned' });
    }),
  );
  return { banned, failed };
};
