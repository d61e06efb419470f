/*
 * Checks how an entered amount is split over debts, with a table of cases run through one test.
 * Each case gives the amount and the debts in order, then the expected shares, excess and ids that
 * can't be filled.
 */
import { expect, it } from 'vitest';
import { distributeQuickPayment } from './distributeQuickPayment';

/**
 * One USD, the entered currency, is worth 2 EUR. TRY is left out on purpose, as the currency
 * without a rate.
 */
const factorByCurrency = new Map([
  ['USD', 1],
  ['EUR', 2],
]);
const owing = (id: string, remaining_amount: number, currency = 'USD') => ({ id, currency, remaining_amount });

// A share lists the id, then the amount in the entered and in the treatment's currency: 60 EUR at
// factor 2 takes 30 of 50 USD and leaves 20.
it.each<[string, number, ReturnType<typeof owing>[], [string, number, number][], number, string[]]>([
  [
    'the first in full',
    100,
    [owing('A', 30), owing('B', 100)],
    [
      ['A', 30, 30],
      ['B', 70, 70],
    ],
    0,
    [],
  ],
  ['another currency', 50, [owing('A', 60, 'EUR')], [['A', 30, 60]], 20, []],
  ['past one without a rate', 50, [owing('A', 60, 'TRY'), owing('B', 20)], [['B', 20, 20]], 30, ['A']],
  ['a rate that nothing reaches', 10, [owing('A', 10), owing('B', 60, 'TRY')], [['A', 10, 10]], 0, ['B']],
  ['no amount', 0, [owing('A', 30), owing('B', 60, 'TRY')], [], 0, ['B']],
  ['less than nothing', -5, [owing('A', 30)], [], 0, []],
  ['no number', Number.NaN, [owing('A', 30)], [], 0, []],
  ['infinitely much', Number.POSITIVE_INFINITY, [owing('A', 30)], [], 0, []],
  ['nothing owed', 50, [owing('A', 0), owing('B', -3), owing('C', 60)], [['C', 50, 50]], 0, []],
])('pays off treatments in their order: %s', (_case, enteredAmount, treatments, shares, excess, unfillable) => {
  const result = distributeQuickPayment({ enteredAmount, treatments, factorByCurrency });
  expect(
    result.allocations.map((share) => [share.id, share.amountInEnteredCurrency, share.amountInTreatmentCurrency]),
  ).toEqual(shares);
  expect(result.excessInEnteredCurrency).toBe(excess);
  expect(result.unfillableTreatmentIds).toEqual(unfillable);
});
