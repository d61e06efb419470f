/*
 * Checks the arithmetic and wording behind the balance cards without rendering anything or opening
 * a database. One part feeds pairs of total and paid through the state, the net amounts and the
 * chart parts, with cases on both sides of the tolerance. The other builds the Arabic labels with
 * and without an explicit end of the period.
 */
import { expect, it } from 'vitest';
import { periodBalanceLabels, periodHeadlineLabels } from './balanceLabels';
import { type BalanceState, balancePieData, getBalanceState, getNetBalance } from './balanceState';

it.each<[total: number, paid: number, BalanceState, parts: Record<string, number>]>([
  [0, 0, 'empty', { empty: 1 }],
  [0.005, 0, 'empty', { empty: 1 }],
  [0.004, 0.006, 'empty', { empty: 1 }],
  [100, 0, 'owing', { paid: 0, remaining: 100 }],
  [100, 60, 'owing', { paid: 60, remaining: 40 }],
  [100, 99.75, 'owing', { paid: 99.75, remaining: 0.25 }],
  [100, 100, 'settled', { paid: 100, remaining: 0 }],
  // 33.3 + 66.6 is not exactly 99.9 in floating point.
  [99.9, 33.3 + 66.6, 'settled', { paid: 33.3 + 66.6, remaining: 99.9 - (33.3 + 66.6) }],
  [100, 100.02, 'overpaid', { overpaid: 1 }],
  [0, 0.5, 'overpaid', { overpaid: 1 }],
])('tells the state of a total of %s with %s paid', (total, paid, state, parts) => {
  expect(getBalanceState({ total, paid })).toBe(state);
  // Keyed by name, so ids and colours are not checked, but a part of 0 must still be present.
  expect(Object.fromEntries(balancePieData({ total, paid }).map(({ name, value }) => [name, value]))).toEqual(parts);
});

it('counts a balance as settled up to a hundredth', () => {
  expect(getBalanceState({ total: 100, paid: 99.995 })).toBe('settled');
  // The tolerance decides only the state: the remaining 0.005 is still returned, not rounded away.
  expect(getNetBalance({ total: 100, paid: 99.995 }).remaining).toBeCloseTo(0.005);
  expect(getNetBalance({ total: 100, paid: 130 })).toEqual({ remaining: 0, overpaid: 30 });
});

it('labels the amounts of a period with its end', () => {
  const labels = { total: 'الإجمالي', paid: 'المدفوع', remaining: 'المتبقي' };
  expect(periodBalanceLabels(labels)).toEqual({
    total: 'المستحق خلال الفترة',
    paid: 'المدفوع خلال الفترة',
    remaining: 'المتبقي حتى اليوم',
    overpaid: 'مدفوع زيادة حتى اليوم',
  });
  // A given word for overpaid replaces the default one, and a given end replaces “today”.
  expect(periodBalanceLabels({ ...labels, overpaid: 'زيادة' }, '٥ آذار')).toMatchObject({
    remaining: 'المتبقي حتى ٥ آذار',
    overpaid: 'زيادة حتى ٥ آذار',
  });
  expect(periodHeadlineLabels(labels, '٥ آذار')).toEqual({
    ...labels,
    overpaid: 'مدفوع زيادة',
    asOfRemaining: 'المتبقي حتى ٥ آذار',
    asOfOverpaid: 'مدفوع زيادة حتى ٥ آذار',
  });
});
