/*
 * Checks which form fields a found place changes, starting from a clinic in Damascus. The expected
 * patches hold nothing but the differences, so an unchanged place gives an empty object.
 */
import { expect, it } from 'vitest';
import { placeFromLocation } from './placeFromLocation';

const DAMASCUS = { country: 'SY', city: 'دمشق' };

// A new country replaces the currencies, even with an empty list, and empties a city that the
// place doesn't name.
it.each([
  ['the same place', DAMASCUS, {}],
  ['another city of the country', { country: 'SY', city: 'حلب' }, { city: 'حلب' }],
  [
    'a place in another country',
    { country: 'JO', city: 'الرمثا' },
    { country: 'JO', enabledCurrencies: ['JOD', 'USD'], city: 'الرمثا' },
  ],
  [
    'another country without a city',
    { country: 'JO', city: null },
    { country: 'JO', enabledCurrencies: ['JOD', 'USD'], city: '' },
  ],
  [
    'a country without a preset',
    { country: 'DE', city: 'برلين' },
    { country: 'DE', enabledCurrencies: [], city: 'برلين' },
  ],
  ['a city alone', { country: null, city: 'حلب' }, { city: 'حلب' }],
  ['nothing known', { country: null, city: null }, {}],
  ['an empty country', { country: '', city: '' }, {}],
])('takes over what differs: %s', (_name, location, patch) => {
  expect(placeFromLocation(DAMASCUS, location)).toEqual(patch);
});
