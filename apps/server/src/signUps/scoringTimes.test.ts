import { expect, it } from 'vitest';
import { scoringOf } from './scoringTimes.ts';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

it.each<
  [string, { clinicOpenedAt?: number; scoredAt?: number }, now: number, due: string | undefined, nextAt?: number]
>([
  ['nothing in the first half hour', {}, 29 * MINUTE, undefined, 30 * MINUTE],
  ['the first look', {}, 30 * MINUTE, 't1', 6 * HOUR],
  ['the clinic as soon as it is there', { clinicOpenedAt: 4 * MINUTE }, 4 * MINUTE, 't1b', 30 * MINUTE],
  ['nothing twice', { clinicOpenedAt: 4 * MINUTE, scoredAt: 31 * MINUTE }, 5 * HOUR, undefined, 6 * HOUR],
  ['a clinic that came later', { clinicOpenedAt: 8 * HOUR, scoredAt: 6 * HOUR }, 8 * HOUR, 't1b', 48 * HOUR],
  ['once what the server slept through', { scoredAt: 30 * MINUTE }, 50 * HOUR, 't3', 4 * DAY],
  ['later looks', { scoredAt: 2 * DAY }, 4 * DAY, 'sweep', 8 * DAY],
  ['the last look, however late', { scoredAt: 27 * DAY }, 90 * DAY, 'sweep', undefined],
  ['nothing after that', { scoredAt: 28 * DAY }, 90 * DAY, undefined, undefined],
])('knows %s', (_, times, now, due, nextAt) => {
  expect(scoringOf({ signedUpAt: 0, ...times }, now)).toEqual({ due, nextAt });
});
