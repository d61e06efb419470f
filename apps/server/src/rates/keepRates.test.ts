import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { COUNTRY_PRESETS } from '@quorvelane/domain/countryPresets';
import { pickClosestCurrencyRate } from '@quorvelane/domain/currencies';
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeServices, type Services } from '../services.ts';
import { keepRates } from './keepRates.ts';

const START = Date.parse('2027-03-05T22:00:00.000Z');

let folder: string;
let services: Services;
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: START });
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-rates-'));
  services = makeServices(folder, () => 'http://localhost');
});
afterEach(() => {
  vi.useRealTimers();
  services.store.close();
  rmSync(folder, { recursive: true });
});

const rates = () => services.rows.find('currency_rates', {}).sort((a, b) => (a.id < b.id ? -1 : 1));

/** How many days before a payment of so many days ago its rate was stated, at worst. */
const oldestRateFor = (daysAgo: number): number => {
  const paidAt = new Date(Date.now() - daysAgo * DAY_MS);
  const candidates = rates()
    .filter(({ timestamp }) => (timestamp ?? '') <= paidAt.toISOString())
    .sort((a, b) => ((a.timestamp ?? '') < (b.timestamp ?? '') ? 1 : -1));
  const ages = Object.values(COUNTRY_PRESETS).flatMap(({ currencies }) =>
    currencies.flatMap((fromCurrency) =>
      currencies.map((toCurrency) => {
        const rate = pickClosestCurrencyRate(candidates, { paidAt, fromCurrency, toCurrency });
        return rate ? (paidAt.getTime() - rate.timestamp.getTime()) / DAY_MS : Number.POSITIVE_INFINITY;
      }),
    ),
  );
  return Math.max(...ages);
};

it('has a rate of the day for what the clinics of each country take, and few of days long past', () => {
  const end = keepRates(services);
  for (const [daysAgo, longest] of [
    [0, 1],
    [3, 1],
    [30, 10],
    [170, 10],
    [5 * 365, 64],
  ] as const) {
    expect(oldestRateFor(daysAgo), `${daysAgo} days ago`).toBeLessThanOrEqual(longest);
  }
  expect(rates().length).toBeLessThan(2000);

  // Over midnight.
  vi.advanceTimersByTime(3 * HOUR_MS);
  expect(oldestRateFor(0)).toBeLessThan(0.1);
  end();
});

it('ends up with the same rates after days off as after running through them', () => {
  const end = keepRates(services);
  vi.advanceTimersByTime(20 * DAY_MS);
  end();
  const daily = rates();

  vi.setSystemTime(START);
  keepRates(services)();
  expect(rates()).not.toEqual(daily);
  vi.setSystemTime(START + 20 * DAY_MS);
  keepRates(services)();
  expect(rates()).toEqual(daily);
});
