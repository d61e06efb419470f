/*
 * Runs `computeAllWalletsTotal` on small wallets and compares the total and its three counters as
 * one array.
 */
import { expect, it } from 'vitest';
import { LOADING_RATE, MISSING_RATE } from '../currencyRateState';
import { computeAllWalletsTotal } from './computeAllWalletsTotal';

/**
 * Both rates are equal, so the results don't depend on which of them is used.
 */
const at = (buy_rate: number) => ({ buy_rate, sell_rate: buy_rate, timestamp: new Date(0) });
const ok = (rate: number) => ({ status: 'ok' as const, rate: at(rate) });
const stale = (rate: number) => ({ status: 'stale' as const, rate: at(rate) });

/** The total, and how many rates were missing, old and still looked up. */
const sum = (totals: Record<string, number>, rates = {}, target = 'USD') => {
  const { total, ...counts } = computeAllWalletsTotal({
    totals: Object.entries(totals).map(([currency, amount]) => ({ currency, total: amount })),
    target,
    rates,
  });
  // Rounding to six decimals removes floating-point noise before the exact comparison.
  return [Number(total.toFixed(6)), counts.missingConversions, counts.staleConversions, counts.pendingConversions];
};

// A missing rate leaves its amount out: 100 + 40 × 0.25 = 110, without the 50 EUR. An old rate is
// still applied but counted. 'XXX' has no entry in `rates` and counts as missing, while the two
// pounds convert without a rate.
it.each([
  ['a good rate', sum({ USD: 100, EUR: 50 }, { EUR: ok(1.1) }), [155, 0, 0, 0]],
  ['an old rate', sum({ USD: 100, EUR: 50 }, { EUR: stale(1.1) }), [155, 0, 1, 0]],
  [
    'a missing and an old rate',
    sum({ USD: 100, EUR: 50, SAR: 40 }, { EUR: MISSING_RATE, SAR: stale(0.25) }),
    [110, 1, 1, 0],
  ],
  ['a missing rate for next to nothing', sum({ EUR: 0.001 }, { EUR: MISSING_RATE }), [0, 0, 0, 0]],
  ['a rate that is still looked up', sum({ USD: 1, EUR: 50 }, { EUR: LOADING_RATE }), [1, 0, 0, 1]],
  ['old pounds', sum({ SYP: 10_000 }, {}, 'SYP_adjusted2026'), [100, 0, 0, 0]],
  ['a currency that nobody knows', sum({ XXX: 5 }), [0, 1, 0, 0]],
])('adds up with %s', (_, result, expected) => {
  expect(result).toEqual(expected);
});
