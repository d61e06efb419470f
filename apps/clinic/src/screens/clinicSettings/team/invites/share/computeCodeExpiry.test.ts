/*
 * Checks the remaining time of an invitation code and its Arabic wording against a fixed clock, so
 * the results don't depend on when the test runs.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import { computeCodeExpiry, formatCodeTimeLeft } from './computeCodeExpiry';

const now = Date.UTC(2026, 2, 1);

// A full lifetime is 120 minutes, so 180 minutes left is capped at a share of 1. One millisecond
// short of 65 minutes still rounds up to 65.
it.each([
  [1, 1 / 7_200_000, 'دقيقة'],
  [11 * MINUTE_MS, 11 / 120, '11 دقيقة'],
  [61 * MINUTE_MS, 61 / 120, 'ساعة ودقيقة'],
  [65 * MINUTE_MS - 1, 65 / 120, 'ساعة و5 دقائق'],
  [120 * MINUTE_MS, 1, 'ساعتين'],
  [180 * MINUTE_MS, 1, '3 ساعات'],
])('a code with %d ms left', (left, fractionLeft, phrase) => {
  const expiry = computeCodeExpiry(new Date(now + left).toISOString(), now);
  expect(expiry).toMatchObject({ isExpired: false, totalMinutes: Math.ceil(left / MINUTE_MS) });
  expect(expiry.fractionLeft).toBeCloseTo(fractionLeft, 6);
  expect(formatCodeTimeLeft(expiry, String)).toBe(phrase);
});

// Expiry is strict: a code that ends exactly now has 0 ms left and is expired. 'soon' parses to
// NaN, which also fails the check for more than 0.
it.each([null, undefined, '', 'soon', new Date(now), new Date(now - 1)])('treats %s as expired', (expiresAt) => {
  const expired = { hours: 0, minutes: 0, totalMinutes: 0, fractionLeft: 0, isExpired: true };
  expect(computeCodeExpiry(expiresAt, now)).toEqual(expired);
});
