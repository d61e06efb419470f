/*
 * Exercises the helpers that guess a country from signals, time zones or language tags, choose a
 * map view, and translate a map's city name into a preset's. The cases are literal inputs, except
 * for a loop that takes each preset's own time zone and expects that preset's country back.
 */
import { expect, it } from 'vitest';
import { COUNTRY_PRESETS } from '../countryPresets.ts';
import { anyCountryFromLanguageTag, anyCountryFromTimezone, countryFromTimezone } from './countrySignals.ts';
import { type CountrySignals, pickDefaultCountry } from './listedCountries.ts';
import { mapCountryFromSignals, mapViewFor } from './mapViews.ts';
import { presetCityFromEnglish } from './presetCityFromEnglish.ts';

// In the third row "DE" is not offered and "jo" fails because codes are compared with their case,
// so the language decides although it ranks last.
it.each<['sy' | 'net', CountrySignals, object | null]>([
  ['sy', { phone: 'JO' }, { country: 'SY', signal: 'domain' }],
  ['net', { ip: 'EG', phone: 'JO' }, { country: 'JO', signal: 'phone' }],
  ['net', { phone: 'DE', language: 'EG', timezone: 'jo' }, { country: 'EG', signal: 'language' }],
  ['net', { phone: 'DE', ip: null }, null],
])('proposes a country on "%s" for %o', (domain, signals, country) => {
  expect(pickDefaultCountry(domain, signals)).toEqual(country);
});

it('reads countries from time zones and languages', () => {
  const zones = ['Asia/Damascus', 'Europe/Berlin', 'Asia/Calcutta', 'Etc/UTC', '', undefined];
  expect(zones.map(anyCountryFromTimezone)).toEqual(['SY', 'DE', 'IN', null, null, null]);
  // Berlin and Calcutta do have countries, but no preset exists for them, so the narrower function
  // gives null.
  expect(zones.map(countryFromTimezone)).toEqual(['SY', null, null, null, null, null]);
  // Only a two-letter part after the language counts: "Arab" is skipped as too long, and "419" has
  // no letters.
  const tags = ['ar-SY', 'ar_Arab_eg', 'ar', 'es-419', 'ar-Arab', ''];
  expect(tags.map(anyCountryFromLanguageTag)).toEqual(['SY', 'EG', null, null, null, null]);
  for (const [country, { timezone }] of Object.entries(COUNTRY_PRESETS))
    expect(countryFromTimezone(timezone), timezone).toBe(country);
});

it('shows every country on the map, also by a small name', () => {
  expect(mapViewFor('de')).toEqual(mapViewFor('DE'));
  expect([mapViewFor(''), mapViewFor('ZZ'), mapViewFor('constructor')]).toEqual([null, null, null]);
  // "ZZ" has no view and is passed over; the time zone then wins because it comes before the
  // language.
  expect(mapCountryFromSignals({ phone: 'ZZ', timezone: 'de', language: 'SY' })).toBe('DE');
});

// Hyphens, backticks and repeated spaces become one space, so "deir-ez  ZOR" is compared as "deir
// ez zor".
it.each([
  ['SY', 'deir-ez  ZOR', 'دير الزور'],
  ['SY', 'Dar`a', 'درعا'],
  ['SY', 'Amman', null],
  ['DE', 'Berlin', null],
  [null, 'Homs', null],
])('knows the city of "%s" that maps call "%s"', (country, name, city) => {
  expect(presetCityFromEnglish(country, name)).toBe(city);
});
