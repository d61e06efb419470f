/*
 * Checks the Arabic wording of waits with real plural rules but plain `String` digits, so the
 * expected texts hold Western numbers.
 */
import { expect, it } from 'vitest';
import { rateLimitedMessage, retryAfterPhrase, secondsPhrase } from './retryAfterPhrase';

const formatting = { pluralRules: new Intl.PluralRules('ar'), formatNumber: String };

// Fractions are rounded up before the unit is chosen: 59.5 becomes 60 and so one minute. Units
// round up too: 7201 seconds are 3 hours, and 3599 are 60 minutes, not an hour.
it.each([
  [0, 'ثانية واحدة'],
  [0.2, 'ثانية واحدة'],
  [2, 'ثانيتين'],
  [10, '10 ثوانٍ'],
  [59, '59 ثانية'],
  [59.5, 'دقيقة واحدة'],
  [61, 'دقيقتين'],
  [600, '10 دقائق'],
  [3599, '60 دقيقة'],
  [3600, 'ساعة واحدة'],
  [7201, '3 ساعات'],
])('writes a wait of %s seconds as "%s"', (seconds, phrase) => {
  expect(retryAfterPhrase(seconds, formatting)).toBe(phrase);
});

it('writes seconds alone as Arabic counts them', () => {
  expect([2, 100].map((count) => secondsPhrase(count, formatting))).toEqual(['ثانيتين', '100 ثانية']);
});

it('names the wait only where it is known', () => {
  const copy = { rateLimitedWait: 'soon', rateLimitedAfter: (wait: string) => `after ${wait}` };
  // `NaN` is of type number, so only the check for finiteness sends it to the general text.
  expect([2, Number.NaN, undefined].map((seconds) => rateLimitedMessage(seconds, formatting, copy))).toEqual([
    'after ثانيتين',
    'soon',
    'soon',
  ]);
});
