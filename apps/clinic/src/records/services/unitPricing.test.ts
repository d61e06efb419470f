/*
 * Checks prices per tooth with tables of cases: multiplying a price, choosing the unit that is
 * stored with it, labelling a unit, and recognising an entered total as teeth times price. The
 * detection cases lay a few overrides over one valid service, so a null result comes from the
 * overridden field.
 */
import { expect, it } from 'vitest';
import { applyUnitPrice, detectToothPricing, pricingUnitForPrice, pricingUnitLabel } from './unitPricing';

// Zero teeth still count as one, so 50 stays 50. Without rounding to cents, the last row would
// give 0.30000000000000004.
it.each([
  [12.345, 'tooth', 2, 24.69],
  [50, 'tooth', 0, 50],
  [50, null, 4, 50],
  [0.1, 'tooth', 3, 0.3],
] as const)('prices %d for %s with %d teeth at %d', (amount, unit, teeth, total) => {
  expect(applyUnitPrice(amount, unit, teeth)).toBe(total);
});

// An amount of 0 is a given price and keeps its unit, unlike an empty string.
it.each([
  ['tooth', '', 'USD', null],
  ['tooth', 50, '', null],
  ['tooth', 0, 'USD', 'tooth'],
  ['jaw', 50, 'USD', null],
])('stores the unit %s with %j %j as %s', (unit, amount, currency, stored) => {
  expect(pricingUnitForPrice(unit, amount, currency)).toBe(stored);
});

it('labels units, also unknown ones', () => {
  expect(['tooth', 'jaw', ''].map((unit) => pricingUnitLabel(unit, 'service'))).toEqual(['لكلّ سن', 'لكلّ قطعة', null]);
  expect(pricingUnitLabel('tooth', 'lab_service')).toBe('لكلّ سن أو قطعة');
});

const rate = { buy_rate: 130, sell_rate: 131, timestamp: new Date() };
const service = {
  enteredAmount: 300,
  enteredCurrency: 'USD',
  unitAmount: 100,
  unitCurrency: 'USD',
  currentUnit: null,
  toothCount: 3,
};

// The expected total is 100 × 3 = 300, with a tolerance of 5 %, or 15: 310 is off by 10 and still
// counts, 316 is off by 16 and does not. The 39,000 is exact at the buy rate, 100 × 130 × 3; the
// sell rate would give 39,300.
it.each([
  ['exactly the product', {}, true],
  ['nearly the product', { enteredAmount: 310 }, false],
  ['too much', { enteredAmount: 316 }, null],
  ['one tooth', { enteredAmount: 100, toothCount: 1 }, null],
  ['priced by the tooth already', { currentUnit: 'tooth' as const }, null],
  ['no price', { unitAmount: 0 }, null],
  ['no currency', { unitCurrency: null }, null],
  ['nothing entered', { enteredAmount: Number.NaN }, null],
  ['another currency', { enteredAmount: 39_000, enteredCurrency: 'SYP_adjusted2026', rate }, true],
  ['another currency without a rate', { enteredAmount: 39_000, enteredCurrency: 'SYP_adjusted2026' }, null],
])('detects an amount that is teeth times price: %s', (_case, entered, isExact) => {
  // No detection becomes null, which keeps it apart from a detection that is merely not exact
  // (false).
  expect(detectToothPricing({ ...service, ...entered })?.isExact ?? null).toBe(isExact);
});
