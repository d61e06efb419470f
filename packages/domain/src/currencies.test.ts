/*
 * Checks the rounding of money, then the choice of a rate together with the conversion by it. Each
 * conversion case passes its rows through one helper that picks a rate and converts 20 units, so
 * the expected amount shows which row won and how it was scaled.
 */
import { expect, it } from 'vitest';
import {
  type CurrencyRateRow,
  convertAmount,
  isZeroAtDisplayPrecision,
  pickClosestCurrencyRate,
  roundAmount,
  roundToCents,
} from './currencies.ts';

it('rounds to the nearest cent, halves away from zero', () => {
  // The last 0 also rules out -0, since `toEqual` tells the two apart.
  expect([1.005, 1.125, -1.125, 0.1 + 0.2, 1e-9, -0.001].map(roundToCents)).toEqual([1, 1.13, -1.13, 0.3, 0, 0]);
  expect([2.5, -2.5, 1234.567].map((amount) => roundAmount(amount, 0))).toEqual([3, -3, 1235]);
  expect([0.004, -0.004, 0.005, 0.01].map(isZeroAtDisplayPrecision)).toEqual([true, true, false, false]);
});

const paidAt = new Date('2026-03-01T09:00:00.000Z');
/**
 * All rows share one timestamp, so only their order among the candidates can decide.
 */
const rate = (one_of_currency: string, equals_x_of_currency: string, buy_rate: number): CurrencyRateRow => ({
  one_of_currency,
  equals_x_of_currency,
  buy_rate,
  sell_rate: buy_rate,
  timestamp: '2026-02-01T00:00:00.000Z',
});
const convert = (from: string, to: string, ...candidates: CurrencyRateRow[]) => {
  const picked = pickClosestCurrencyRate(candidates, { paidAt, fromCurrency: from, toCurrency: to });
  return picked && convertAmount(20, from, to, picked);
};

// 500 old pounds a dollar are 5 new ones: 20 dollars give 100, and 20 new pounds give 4 dollars.
it.each([
  ['the same currency', convert('USD', 'USD'), 20],
  ['new pounds to old ones', convert('SYP_adjusted2026', 'SYP'), 2000],
  ['the newest rate', convert('USD', 'EUR', rate('USD', 'EUR', 0.8), rate('USD', 'EUR', 0.7)), 16],
  ['a reversed rate', convert('EUR', 'USD', rate('USD', 'EUR', 0.8)), 25],
  ['an older rate over a reversed one', convert('USD', 'EUR', rate('EUR', 'USD', 2), rate('USD', 'EUR', 0.8)), 16],
  ['a rate stated in old pounds', convert('USD', 'SYP_adjusted2026', rate('USD', 'SYP', 500)), 100],
  ['a reversed one in old pounds', convert('SYP_adjusted2026', 'USD', rate('USD', 'SYP', 500)), 4],
  ['a rate of nothing', convert('USD', 'EUR', rate('USD', 'EUR', 0)), null],
  ['no rate', convert('USD', 'EUR', rate('USD', 'GBP', 1)), null],
])('converts by %s', (_, converted, expected) => {
  expect(converted).toEqual(expected);
});
