/*
 * Checks the way from the clinic's country and currencies to the rows and labels that onboarding
 * shows. The price test goes through every country of the price table and every service of the
 * catalogue, so an entry missing from either the prices or a country's preset currencies fails it.
 */
import { COUNTRY_PRESETS } from '@quorvelane/domain/countryPresets';
import { ALL_CURRENCIES } from '@quorvelane/domain/enabledCurrencies';
import { expect, it } from 'vitest';
import { formatAddServicesLabel } from './formatAddServicesLabel';
import { SERVICE_CATALOGUE } from './serviceCatalogue';
import { catalogueRows } from './serviceRows';
import { SUGGESTED_PRICES } from './suggestedPrices';
import { suggestionBasis, suggestionFor } from './suggestions';

it('waits a while for the clinic’s country and currencies, then goes on without them', () => {
  const organizationRows = [{ country: null }];
  const preferencesRows = [{ enabled_currencies: '["USD"]' }];
  // Starts from nothing read and the wait not over, so each case names only what differs.
  const basisOf = (given: Partial<Parameters<typeof suggestionBasis>[0]>) =>
    suggestionBasis({ organizationRows: undefined, preferencesRows: undefined, waitedOut: false, ...given });

  // An empty result counts as not yet arrived, just like an undefined one.
  expect(basisOf({ organizationRows, preferencesRows: [] })).toEqual({ ready: false });
  expect(basisOf({ organizationRows: [], preferencesRows })).toEqual({ ready: false });
  // The clinic's row is there but its country is null, which is taken as SY.
  expect(basisOf({ organizationRows, preferencesRows })).toEqual({
    ready: true,
    country: 'SY',
    enabledCurrencies: ['USD'],
  });
  expect(basisOf({ organizationRows, waitedOut: true })).toMatchObject({
    country: 'SY',
    enabledCurrencies: COUNTRY_PRESETS.SY?.currencies,
  });
  // Without the clinic's row the country stays null, so no price can be suggested.
  expect(basisOf({ waitedOut: true })).toEqual({ ready: true, country: null, enabledCurrencies: ALL_CURRENCIES });
});

it('suggests a round price for each service, in a currency that the clinic uses', () => {
  const services = SERVICE_CATALOGUE.flatMap((category) => category.services);
  for (const [country, prices] of Object.entries(SUGGESTED_PRICES)) {
    const currencies = COUNTRY_PRESETS[country as 'SY']?.currencies ?? [];
    for (const service of services) {
      const price = suggestionFor(service, country, currencies);
      // `toBe` demands the table's own object. A null suggestion fails too, even where the table
      // has no such key.
      expect(price, `${country} ${service.key}`).toBe(prices[service.key]);
      // 1500, 40 and 7.5 pass; 1725 doesn't.
      expect(String(price?.amount)).toMatch(/^[1-9][05]?0*$|^[1-9]\.5$/);
    }
  }
  // SY has its prices in SYP_adjusted2026, which this clinic doesn't use.
  expect(suggestionFor({ key: 'cleaning' }, 'SY', ['USD'])).toBe(null);
  expect(suggestionFor({ key: 'cleaning' }, null, ALL_CURRENCIES)).toBe(null);
});

it('begins with the whole catalogue and nothing chosen', () => {
  const rows = catalogueRows({ country: 'SY', enabledCurrencies: ['SYP_adjusted2026'], currency: 'SYP_adjusted2026' });
  expect(rows).toHaveLength(22);
  expect(rows.some(({ selected }) => selected)).toBe(false);
  // 20 dollars at 115 are 2300, and in steps of 500 that rounds to 2500.
  expect(rows[2]).toMatchObject({ id: 'composite', amount: 2500, currency: 'SYP_adjusted2026', unit: 'tooth' });
  // SO has no price level, so the given currency stays and the amount is null.
  const [unknown] = catalogueRows({ country: 'SO', enabledCurrencies: ['SOS'], currency: 'SOS' });
  expect(unknown).toMatchObject({ amount: null, currency: 'SOS' });
});

it.each([
  [0, 'إضافة الخدمات'],
  [1, 'إضافة خدمة'],
  [2, 'إضافة خدمتين'],
  [3, 'إضافة 3 خدمات'],
  [10, 'إضافة 10 خدمات'],
  [11, 'إضافة 11 خدمة'],
  [100, 'إضافة 100 خدمة'],
])('counts %i services as Arabic does', (count, label) => {
  expect(formatAddServicesLabel(count)).toBe(label);
});
