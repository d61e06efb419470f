import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { ScoringTrigger } from '@quorvelane/superadmin-db/signUpReviews';

const SWEEP_EVERY_MS = 4 * DAY_MS;
/** What an account does later says little about why it was opened. */
const WATCHED_MS = 28 * DAY_MS;

type Moment = { trigger: ScoringTrigger; at: number };
/** In milliseconds since the epoch. */
type AccountTimes = { signedUpAt: number; clinicOpenedAt?: number; scoredAt?: number };

const momentsOf = ({ signedUpAt, clinicOpenedAt }: AccountTimes): Moment[] => {
  const moments: Moment[] = [
    { trigger: 't1', at: signedUpAt + 30 * MINUTE_MS },
    { trigger: 't2', at: signedUpAt + 6 * HOUR_MS },
    { trigger: 't3', at: signedUpAt + 48 * HOUR_MS },
  ];
  if (clinicOpenedAt !== undefined) moments.push({ trigger: 't1b', at: clinicOpenedAt });
  for (let at = signedUpAt + SWEEP_EVERY_MS; at <= signedUpAt + WATCHED_MS; at += SWEEP_EVERY_MS) {
    moments.push({ trigger: 'sweep', at });
  }
  return moments.sort((a, b) => a.at - b.at);
};

/**
 * What is to be done by now, and when the account is to be looked at after that. Of several moments that have passed
 * since the last scoring, because the server was off, the latest stands for all.
 */
export const scoringOf = (times: AccountTimes, now: number): { due?: ScoringTrigger; nextAt?: number } => {
  const left = momentsOf(times).filter(({ at }) => at > (times.scoredAt ?? Number.NEGATIVE_INFINITY));
  return {
    due: left.findLast(({ at }) => at <= now)?.trigger,
    nextAt: left.find(({ at }) => at > now)?.at,
  };
};
