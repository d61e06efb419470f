/*
 * Tests the arithmetic and the validation of the discount form without rendering it. The cases
 * cover the starting values, the discounted total, its distribution over the treatments, the way
 * one edited field moves the others, and the errors by field. Most cases build their form values
 * with valuesOf and then override single fields.
 */
import { describe, expect, it } from 'vitest';
import {
  type DiscountFormValues,
  discountValuesOf,
  followChange,
  NEGATIVE_ERROR,
  NO_AMOUNT_ERROR,
  RAISED_ERROR,
  spreadTotal,
  totalAfterDiscount,
  validateDiscount,
} from './discountValues';

/**
 * Ids are the positions. The first treatment gets no name, so that the fallback name is covered as
 * well.
 */
const valuesOf = (...amounts: (number | null)[]) =>
  discountValuesOf(amounts.map((amount, index) => ({ id: `${index}`, name: index === 0 ? null : 'تاج', amount })));

it('starts with the current prices', () => {
  expect(valuesOf(120, null)).toEqual({
    totalBefore: 120,
    totalAfter: 120,
    treatments: [
      { id: '0', name: 'علاج', amountBefore: 120, amountAfter: 120 },
      { id: '1', name: 'تاج', amountBefore: 0, amountAfter: 0 },
    ],
  });
});

// Percentages are limited to 0–100, so 150 leaves 0 and -5 leaves the full price. An amount above
// the total stops at 0, a missing type counts as an amount, unreadable text counts as no discount,
// and a total of 0 gives undefined.
it.each<[number, DiscountFormValues['discountType'], string | number, number | undefined]>([
  [200, 'ratio', 150, 0],
  [99.99, 'ratio', -5, 99.99],
  [99.99, 'ratio', 15, 84.99],
  [99.99, 'ratio', '١٥', 84.99],
  [100, 'absolute', 130, 0],
  [100, 'absolute', 30, 70],
  [100, undefined, 30, 70],
  [100, 'absolute', 'خصم', 100],
  [0, 'absolute', 30, undefined],
])('a total of %s with a discount "%s" of %s is %s', (total, discountType, discountValue, left) => {
  expect(totalAfterDiscount({ ...valuesOf(total), discountType, discountValue })).toBe(left);
});

// 250 over three prices of 100 stays in whole numbers: 83 each leaves 1, which goes to the first.
// A total of 0.02 has two cents for three equal prices, so the last gets none.
it.each<[number, number[], number[]]>([
  [250, [100, 100, 100], [84, 83, 83]],
  [100, [33.33, 33.33, 33.34], [33.33, 33.33, 33.34]],
  [84.99, [33.33, 66.66], [28.33, 56.66]],
  [0.02, [50, 50, 50], [0.01, 0.01, 0]],
  [10, [0, 20], [0, 10]],
  [0, [70, 30], [0, 0]],
])('distributes %s among %j as %j', (total, before, after) => {
  expect(spreadTotal(total, before)).toEqual(after);
});

// The large step checks thirteen totals between zero and the full sum. Sums are compared in
// rounded cents, since adding fractions in floating point is inexact.
it('distributes every total exactly, and raises no amount', () => {
  const before = [0.07, 19.99, 333.33, 1_250_000.5, 60];
  const sum = before.reduce((one, other) => one + other);
  for (let cents = 0; cents <= sum * 100; cents += 9_999_991) {
    const after = spreadTotal(cents / 100, before);
    expect(Math.round(after.reduce((one, other) => one + other) * 100)).toBe(cents);
    after.forEach((amount, index) => {
      expect(amount).toBeLessThanOrEqual(before[index] ?? 0);
    });
  }
});

describe('followChange updates the other values after', () => {
  const start = valuesOf(100, 300);
  const amountsOf = ({ totalAfter, treatments, discountValue }: DiscountFormValues) => [
    totalAfter,
    treatments.map(({ amountAfter }) => amountAfter),
    discountValue,
  ];
  const discounted = followChange(start, { ...start, discountType: 'ratio', discountValue: 10 });
  // Changes the price of the first treatment alone, as if the user had typed it.
  const withFirst = (amountAfter: number) => ({
    ...discounted,
    treatments: discounted.treatments.map((treatment, index) => (index ? treatment : { ...treatment, amountAfter })),
  });

  // Each row gives the values before, the values now, and the expected total, prices and discount.
  // For 390 over 100 and 300 the exact shares are 97.5 and 292.5; the tie gives the spare unit to
  // the first, hence 98 and 292. A total of 500 exceeds 400, so the prices stay at 90 and 270.
  it.each<[string, DiscountFormValues, DiscountFormValues, unknown[]]>([
    ['a discount', start, { ...start, discountType: 'ratio', discountValue: 10 }, [360, [90, 270], 10]],
    ['another type of discount', discounted, { ...discounted, discountType: 'absolute' }, [390, [98, 292], 10]],
    ['an emptied discount', discounted, { ...discounted, discountValue: '' }, [400, [100, 300], '']],
    ['a type without a discount', start, { ...start, discountType: 'ratio' }, [400, [100, 300], undefined]],
    ['another total', discounted, { ...discounted, totalAfter: 200 }, [200, [50, 150], null]],
    ['a total that is too high', discounted, { ...discounted, totalAfter: 500 }, [500, [90, 270], null]],
    ['another price of one treatment', discounted, withFirst(50), [320, [50, 270], null]],
  ])('%s', (_, before, now, expected) => {
    expect(amountsOf(followChange(before, now))).toEqual(expected);
  });
});

// The total and the prices are checked independently, so they need not add up here. A treatment
// without an error still has an empty object, which keeps the errors at the positions of their
// treatments.
it.each<[DiscountFormValues['totalAfter'], DiscountFormValues['totalAfter'], object]>([
  [400, 100, {}],
  [-1, 100, { totalAfter: NEGATIVE_ERROR }],
  [401, 100, { totalAfter: RAISED_ERROR }],
  ['', 100, { totalAfter: NO_AMOUNT_ERROR }],
  [400, -5, { treatments: [{ amountAfter: NEGATIVE_ERROR }, {}] }],
  [400, 100.01, { treatments: [{ amountAfter: RAISED_ERROR }, {}] }],
])('validates a total of %s and a price of %s', (totalAfter, amountAfter, errors) => {
  const values = valuesOf(100, 300);
  const [first, ...others] = values.treatments;
  const treatments = first ? [{ ...first, amountAfter }, ...others] : others;
  expect(validateDiscount({ ...values, totalAfter, treatments })).toEqual(errors);
});
