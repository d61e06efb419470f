/*
 * Exercises the calculation that spreads one entered amount over several debts, some of them in
 * other currencies. `owing` builds the debts, `plan` runs the calculation with dollar defaults
 * that a case can override, and `shares` shortens the result for comparison. Fixed examples pin
 * down rounding, order, refusals and waiting; a final run over generated debts checks that the
 * shares and the excess still add up to the amount.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { expect, it } from 'vitest';
import { type PayableRow, quickPaymentItems } from './quickPaymentItems';

const NEW_POUND = 'SYP_adjusted2026';
/** What one dollar is worth. */
const RATES: Record<string, number | null | undefined> = { USD: 1, EUR: 1 / 1.1, [NEW_POUND]: 130, TRY: null };

type Options = Partial<Parameters<typeof quickPaymentItems>[0]>;
const plan = (amount: number | null, rows: PayableRow[], options: Options = {}) =>
  quickPaymentItems({
    amount,
    rows,
    currency: 'USD',
    defaultCurrency: 'USD',
    // The two kinds of missing rate differ: TRY gives null, so its row is refused, while a
    // currency absent from `RATES` gives undefined, which counts as still loading.
    factorOf: (currency) => RATES[currency],
    canPay: () => true,
    unticked: new Set(),
    ...options,
  });
const owing = (id: string, remaining_amount: number, currency: string | null = 'USD'): PayableRow => ({
  id,
  currency,
  remaining_amount,
});
/**
 * Rows in the entered currency give a pair. Converted rows also show what was handed over and the
 * debt's own currency, as in 5000 pounds for 38.46 dollars.
 */
const shares = ({ items }: ReturnType<typeof plan>) =>
  items.map(({ id, amount, currency, enteredAmount }) => [
    id,
    amount,
    ...(enteredAmount === undefined ? [] : [enteredAmount, currency]),
  ]);

/**
 * Factors run from the entered currency to the debt's: one pound buys 1/130 of a dollar, so these
 * options replace the dollar-based table of `RATES`.
 */
const inPounds = { currency: NEW_POUND, factorOf: (currency: string) => (currency === NEW_POUND ? 1 : 1 / 130) };
const inEuros = { currency: 'EUR', factorOf: (currency: string) => ({ USD: 1.1, EUR: 1 })[currency] };

// 5000 pounds are worth 38.4615 dollars. 38.46 and 38.47 both lie within a cent of that, so the
// debt is settled and takes the whole amount. 38.45 is 0.0115 short and pays only 38.45 × 130 =
// 4998.5; 38.48 is 0.0185 over, so 38.46 is taken and 0.02 is left.
it.each<[string, number | null, PayableRow[], Options, unknown[], number]>([
  ['a little less than the debt', 38.46, [owing('A', 5000, NEW_POUND)], {}, [['A', 5000, 38.46, NEW_POUND]], 0],
  ['a little more than the debt', 38.47, [owing('A', 5000, NEW_POUND)], {}, [['A', 5000, 38.47, NEW_POUND]], 0],
  ['a cent too little', 38.45, [owing('A', 5000, NEW_POUND)], {}, [['A', 4998.5, 38.45, NEW_POUND]], 0],
  ['a cent too much', 38.48, [owing('A', 5000, NEW_POUND)], {}, [['A', 5000, 38.46, NEW_POUND]], 0.02],
  ['dollars in euros', 90.9, [owing('A', 100)], inEuros, [['A', 100, 90.9, 'USD']], 0],
  ['dollars in euros, rounded up', 90.91, [owing('A', 100)], inEuros, [['A', 100, 90.91, 'USD']], 0],
  [
    'the odd cent stays with what was converted',
    48.47,
    [owing('A', 5000, NEW_POUND), owing('B', 10)],
    {},
    [
      ['B', 10],
      ['A', 5000, 38.47, NEW_POUND],
    ],
    0,
  ],
  ['pounds for what is owed in pounds', 500, [owing('A', 20), owing('B', 900, NEW_POUND)], inPounds, [['B', 500]], 0],
  [
    'no currency is the own one',
    30,
    [owing('A', 20, null), owing('B', 20, '')],
    {},
    [
      ['A', 20],
      ['B', 10],
    ],
    0,
  ],
  [
    'worth less than a cent of the debt’s currency',
    0.3,
    [owing('A', 20)],
    { currency: NEW_POUND, factorOf: () => 1 / 130 },
    [],
    0.3,
  ],
  ['a third of a dollar', 100 / 3, [owing('A', 50)], {}, [['A', 33.33]], 0],
  ['nothing entered', null, [owing('A', 50)], {}, [], 0],
])('pays off what is owed to the cent: %s', (_case, amount, rows, options, expected, excess) => {
  const result = plan(amount, rows, options);
  expect(shares(result)).toEqual(expected);
  expect(result.excess).toBe(excess);
});

it('leaves out what was unticked, may not be paid, or has no rate', () => {
  const rows = [owing('own', 30), owing('colleague', 30), owing('unticked', 30), owing('lira', 30, 'TRY')];
  const result = plan(70, rows, { canPay: ({ id }) => id !== 'colleague', unticked: new Set(['unticked']) });
  expect(shares(result)).toEqual([['own', 30]]);
  // Only `own` takes money, 30 of the 70. The other three rows add nothing to what can be paid, so
  // 40 is left over.
  expect(result.excess).toBe(40);
  // Rows that get nothing are still returned, with the reason. An unticked row has no refusal,
  // because the user can tick it again.
  expect(result.rows.map(({ isTicked, refusal }) => [isTicked, refusal])).toEqual([
    [true, undefined],
    [false, 'right'],
    [false, undefined],
    [false, 'rate'],
  ]);
});

it('begins with the row that was asked for, and can keep to one currency', () => {
  const rows = [owing('A', 30), owing('B', 1300, NEW_POUND), owing('C', 30)];
  // The preselected C ranks before A although it comes later in the list, so it is filled with 30
  // and A gets the remaining 5.
  expect(shares(plan(35, rows, { preselectedId: 'C' }))).toEqual([
    ['C', 30],
    ['A', 5],
  ]);
  expect(shares(plan(35, rows, { isOnlyCurrency: true }))).toEqual([
    ['A', 30],
    ['C', 5],
  ]);
  // The preselected row stays, even though it is in another currency.
  expect(shares(plan(35, rows, { isOnlyCurrency: true, preselectedId: 'B' }))).toEqual([
    ['B', 1300, 10, NEW_POUND],
    ['A', 25],
  ]);
});

it('distributes nothing while a rate or more rows are being loaded', () => {
  // GBP has no entry in `RATES`, so its factor is undefined. Even the dollar debt gets nothing
  // until the rate is known, since the distribution could still change.
  const unknown = plan(50, [owing('A', 30), owing('B', 30, 'GBP')]);
  expect([unknown.items, unknown.isWaiting]).toEqual([[], true]);
  // 20 of the 50 are left over, and a row not loaded yet might take them. With 30, as below,
  // nothing is left, so an incomplete list no longer matters.
  const beyond = plan(50, [owing('A', 30)], { isIncomplete: true });
  expect([beyond.items, beyond.isWaiting]).toEqual([[], true]);
  const within = plan(30, [owing('A', 30)], { isIncomplete: true });
  expect([shares(within), within.isWaiting]).toEqual([[['A', 30]], false]);
});

it('loses and makes no cent, whatever is owed', () => {
  let seed = 7;
  const random = () => {
    // The generator starts from a fixed seed, so each run meets the same debts and a failure can
    // be repeated. The product stays below 2^53 and is therefore exact.
    seed = (seed * 16807) % 2147483647;
    return seed / 2147483647;
  };
  const currencies = ['USD', 'EUR', NEW_POUND];
  for (let round = 0; round < 1000; round++) {
    const rows = Array.from({ length: 1 + Math.floor(random() * 6) }, (_, index) =>
      owing(`${index}`, random() * (random() < 0.2 ? 1 : 300), currencies[Math.floor(random() * 3)]),
    );
    const currency = currencies[Math.floor(random() * 3)] as string;
    const factorOf = (to: string) => (RATES[to] as number) / (RATES[currency] as number);
    const amount = roundToCents(random() * 600) + 0.01;
    const result = plan(amount, rows, { currency, factorOf });
    const handedOver = result.items.reduce((sum, item) => sum + (item.enteredAmount ?? item.amount), 0);
    // The left side is a sum of floating-point numbers, so it is compared to six decimals, far
    // finer than a cent.
    expect(handedOver + result.excess).toBeCloseTo(roundToCents(amount), 6);
    for (const item of result.items) {
      const owed = rows.find(({ id }) => id === item.id)?.remaining_amount ?? 0;
      expect(item.amount).toBeGreaterThan(0);
      // The debts are generated with fractions of a cent, and the plan rounds them before sharing
      // out; a share may therefore exceed the raw debt slightly, but not the rounded one.
      expect(item.amount).toBeLessThanOrEqual(roundToCents(owed));
      const entered = item.enteredAmount ?? item.amount;
      // Zero is allowed here: a debt of 0.50 pounds is worth about 0.004 dollars, so it can be
      // settled while its entered share rounds to 0.
      expect(entered).toBeGreaterThanOrEqual(0);
      // Not more than a cent of either currency away from the rate.
      expect(Math.abs(item.amount - entered * factorOf(item.currency))).toBeLessThan(
        0.011 + 0.016 * factorOf(item.currency),
      );
    }
  }
});
