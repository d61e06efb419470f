/*
 * Scores accounts whose due time has come and plans their next look. scoreDue takes one row at a
 * time: scoringOf names the trigger, scoreAccount gathers facts, judges them and saves the score,
 * and planNext stores the next due time. That stored time serves as the queue, so a pass must
 * clear it or move it past now before the loop goes on, or nextDue would return the same row
 * again.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { ScoringTrigger } from '@quorvelane/superadmin-db/signUpReviews';
import { reportFailure } from '../http/reportFailure.ts';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { isBanned } from '../operators/isBanned.ts';
import type { Services } from '../services.ts';
import { readFacts } from './readFacts.ts';
import { reviewsOf } from './reviews.ts';
import { scoringOf } from './scoringTimes.ts';
import { judge } from './signals.ts';
import { type SignUpRow, signUpsOf } from './signUps.ts';

const AGAIN_AFTER_MS = HOUR_MS;

const timesOf = ({ store }: Services, { account_id, created_at }: SignUpRow) => {
  // The last opening counts, whereas clinicNameOf takes the first, so a further clinic moves the
  // t1b moment to its own time.
  const opened = clinicOpeningsOf(store).since(account_id, '').at(-1)?.opened_at;
  const scored = reviewsOf(store).find(account_id)?.scored_at;
  return {
    signedUpAt: Date.parse(created_at),
    clinicOpenedAt: opened === undefined ? undefined : Date.parse(opened),
    scoredAt: scored === undefined ? undefined : Date.parse(scored),
  };
};

const planNext = (services: Services, signUp: SignUpRow, now: Date): void => {
  const { nextAt } = scoringOf(timesOf(services, signUp), now.getTime());
  signUpsOf(services.store).setDue(signUp.account_id, nextAt === undefined ? null : new Date(nextAt));
};

/** Judges an account by what it has done up to now. */
export const scoreAccount = async (
  services: Services,
  signUp: SignUpRow,
  trigger: ScoringTrigger,
  now: Date,
  signal: AbortSignal,
): Promise<void> => {
  const { store } = services;
  const facts = await readFacts(services, signUp, now, signal);
  // With null as its due time the row no longer matches nextDue.
  if (!facts) return signUpsOf(store).setDue(signUp.account_id, null);
  const score = judge(facts);
  // Score and next due time are written together, after the slow reading is over.
  store.transaction(() => {
    // It may have been deleted meanwhile.
    if (!signUpsOf(store).find(signUp.account_id)) return;
    reviewsOf(store).save(signUp.account_id, trigger, score, now);
    planNext(services, signUp, now);
  });
};

/** Whether an operator has decided on the account: no later score changes that. */
const isSettled = ({ rows, store }: Services, userId: string): boolean =>
  isBanned(rows, userId) || ['banned', 'cleared'].includes(reviewsOf(store).statusOf(userId) ?? '');

/** Scores all accounts whose time has come, one after the other. */
export const scoreDue = async (services: Services, now: Date, signal: AbortSignal): Promise<void> => {
  const signUps = signUpsOf(services.store);
  for (let signUp = signUps.nextDue(now); signUp; signUp = signUps.nextDue(now)) {
    try {
      // A row can be due with no trigger left, when a score was saved after its latest passed
      // moment; then it is only planned anew.
      const { due } = scoringOf(timesOf(services, signUp), now.getTime());
      if (isSettled(services, signUp.account_id)) signUps.setDue(signUp.account_id, null);
      else if (due) await scoreAccount(services, signUp, due, now, signal);
      else planNext(services, signUp, now);
    } catch (error) {
      // The due time stays as it was, so a later run finds the account again.
      if (signal.aborted) return;
      reportFailure('Scoring a new account', error);
      // Put off, so that the others don't wait for it.
      signUps.setDue(signUp.account_id, new Date(now.getTime() + AGAIN_AFTER_MS));
    }
  }
};
