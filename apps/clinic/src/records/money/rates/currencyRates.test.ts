/*
 * Fills one database with a few rates, then checks which row the lookup picks for a pair and a
 * time, and what an amount becomes with it. The rows are shared by all cases and are not changed
 * after the setup. The age limit is tested separately, without the database.
 */
import { BEFORE_FIRST_RATE, convertAmount } from '@quorvelane/domain/currencies';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { getClosestCurrencyRate, isRateStale } from './currencyRates';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
  // The clinic's own 13100 must win over the general 13000 of the same time, and the newer rate of
  // the other clinic must not count. The rate of 0 stands for one that cannot be used.
  const rates: [string | null, string, string, number, string][] = [
    [null, 'USD', 'SYP', 13000, '2026-03-01T00:00:00.000Z'],
    ['clinic', 'USD', 'SYP', 13100, '2026-03-01T00:00:00.000Z'],
    ['other clinic', 'USD', 'SYP', 1, '2026-03-02T00:00:00.000Z'],
    [null, 'EUR', 'USD', 1.25, '2026-03-05T00:00:00.000Z'],
    [null, 'AED', 'USD', 0, '2026-03-05T00:00:00.000Z'],
  ];
  for (const [index, [clinic, one, other, rate, timestamp]] of rates.entries()) {
    await database.db
      .insertInto('currency_rates')
      .values({
        id: String(index),
        organization_id: clinic,
        one_of_currency: one,
        equals_x_of_currency: other,
        buy_rate: rate,
        sell_rate: rate,
        timestamp,
      })
      .execute();
  }
});
afterAll(() => database.powersync.close());

// In the first case, 20 * 13100 = 262000 old pounds, which are 2620 new ones. A rate counts from
// its exact timestamp, so one millisecond earlier there is none. The two pounds convert at 100
// without any row, even in 2020.
it.each([
  ['USD', 'SYP_adjusted2026', '2026-03-03T00:00:00.000Z', 20, 2620],
  ['USD', 'EUR', '2026-03-05T00:00:00.000Z', 10, 8],
  ['USD', 'EUR', '2026-03-04T23:59:59.999Z', 10, null],
  ['SYP_adjusted2026', 'SYP', '2020-01-01T00:00:00.000Z', 2, 200],
  ['AED', 'USD', '2026-04-01T00:00:00.000Z', 10, null],
])('converts %s into %s on %s', async (fromCurrency, toCurrency, paidAt, amount, result) => {
  const asked = { organizationId: 'clinic', paidAt: new Date(paidAt), fromCurrency, toCurrency };
  const rate = await getClosestCurrencyRate(database.db, asked);
  expect(rate && convertAmount(amount, fromCurrency, toCurrency, rate)).toBe(result);
});

it('marks a rate as old after ten days, but not the first, which stands for all days before it', () => {
  const rate = { buy_rate: 1, sell_rate: 1, timestamp: new Date('2026-03-01T00:00:00.000Z') };
  // Exactly ten days is still fresh, because the age must exceed the limit.
  expect(isRateStale(rate, new Date('2026-03-11T00:00:00.000Z'))).toBe(false);
  expect(isRateStale(rate, new Date('2026-03-11T00:00:00.001Z'))).toBe(true);
  expect(isRateStale({ timestamp: BEFORE_FIRST_RATE }, new Date('2026-03-11T00:00:00.000Z'))).toBe(false);
});
