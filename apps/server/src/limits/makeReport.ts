import { HOUR_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';

/**
 * Which limit is for what:
 *
 * - `makePace`: how often somebody may do something. `takeEach` counts one try with several of them.
 * - `makeOpenLimit`: how much somebody holds open, such as connections.
 * - `makeRoom`: how much of the memory everybody's requests take together.
 * - `makeTurns`: how much is done at once. Whoever asks for a lot holds up only their own.
 * - `makeShares`: the same for work of milliseconds, which must not wait when nothing else is to be done.
 *
 * `inCrowd` lets people in whose neighbours have used up a pace. All messages to people are counted in
 * `messageLimitsOf`.
 *
 * Each limit that refuses somebody has a name. By that the server's console tells of the first one in an hour: else
 * nobody would find out why people can't get in. It never tells whom, since that is mostly an account or its contact.
 */
export const makeReport = (name: string): ((what: string) => void) => {
  let saidAt = Number.NEGATIVE_INFINITY;
  return (what) => {
    const now = Date.now();
    // Also after the clock was set back.
    if (Math.abs(now - saidAt) < HOUR_MS) return;
    saidAt = now;
    reportFailure(`Limit reached (${name})`, what);
  };
};
