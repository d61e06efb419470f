/*
 * Checks which trigger scoringOf reports and when it wants the next look, from the first half hour
 * until watching ends. Sign-up is at 0, so the other times read as the account's age.
 */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import { scoringOf } from './scoringTimes.ts';

// Scored at 30 minutes and looked at after 50 hours, an account has missed 6 and 48 hours: t3
// stands for both, and 4 days comes next.
it.each<
  [string, { clinicOpenedAt?: number; scoredAt?: number }, now: number, due: string | undefined, nextAt?: number]
>([
  ['nothing in the first half hour', {}, 29 * MINUTE_MS, undefined, 30 * MINUTE_MS],
  ['the first look', {}, 30 * MINUTE_MS, 't1', 6 * HOUR_MS],
  ['the clinic as soon as it is there', { clinicOpenedAt: 4 * MINUTE_MS }, 4 * MINUTE_MS, 't1b', 30 * MINUTE_MS],
  ['nothing twice', { clinicOpenedAt: 4 * MINUTE_MS, scoredAt: 31 * MINUTE_MS }, 5 * HOUR_MS, undefined, 6 * HOUR_MS],
  ['a later clinic', { clinicOpenedAt: 8 * HOUR_MS, scoredAt: 6 * HOUR_MS }, 8 * HOUR_MS, 't1b', 48 * HOUR_MS],
  ['once what the server slept through', { scoredAt: 30 * MINUTE_MS }, 50 * HOUR_MS, 't3', 4 * DAY_MS],
  ['later looks', { scoredAt: 2 * DAY_MS }, 4 * DAY_MS, 'sweep', 8 * DAY_MS],
  ['the last look, however late', { scoredAt: 27 * DAY_MS }, 90 * DAY_MS, 'sweep', undefined],
  ['nothing after that', { scoredAt: 28 * DAY_MS }, 90 * DAY_MS, undefined, undefined],
])('knows %s', (_, times, now, due, nextAt) => {
  expect(scoringOf({ signedUpAt: 0, ...times }, now)).toEqual({ due, nextAt });
});
