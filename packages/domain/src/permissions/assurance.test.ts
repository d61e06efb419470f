/*
 * Checks that unreadable tokens fall back to the lowest assurance, that a damaged entry is dropped
 * without losing its neighbours, and where freshness ends.
 */
import { expect, it } from 'vitest';
import { amrFreshness, NO_ASSURANCE, readAssuranceClaims } from './assurance.ts';

/**
 * Only the middle part matters to the reader. Tokens carry no padding, so it is removed.
 */
const tokenOf = (payload: unknown) => `x.${btoa(JSON.stringify(payload)).replaceAll('=', '')}.x`;

it.each([
  ['without parts', 'token', NO_ASSURANCE],
  ['that is no JSON', 'x.YWJj.x', NO_ASSURANCE],
  ['that holds nothing', tokenOf(null), NO_ASSURANCE],
  ['of a higher level than there is', tokenOf({ aal: 'aal3' }), NO_ASSURANCE],
  [
    'with a damaged entry',
    tokenOf({ aal: 'aal2', amr: [{ method: 'totp', timestamp: 5 }, { method: 'otp', timestamp: '5' }, null] }),
    { aal: 'aal2', amr: [{ method: 'totp', timestamp: 5 }] },
  ],
])('reads a token %s', (_, token, expected) => {
  expect(readAssuranceClaims(token)).toEqual(expected);
});

it.each([
  ['password', 1000, 'absent'],
  ['totp', 700, 'fresh'],
  ['totp', 699, 'stale'],
  ['totp', 1001, 'stale'],
])('a factor %s of second %i is %s', (method, timestamp, expected) => {
  const amr = [{ method, timestamp }];
  // Now is second 1000, since the 900 ms are cut off: 700 is exactly 300 seconds old, 699 is one
  // too old, and 1001 lies ahead.
  expect(amrFreshness({ amr, maxAgeSeconds: 300, now: new Date(1_000_900) })).toBe(expected);
});
