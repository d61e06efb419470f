/*
 * Checks that preset cities are found by their Arabic and other names, within the given country
 * only.
 */
import { expect, it } from 'vitest';
import { COUNTRY_PRESETS } from './countryPresets.ts';
import { PRESET_CITIES, presetCityCoordinates } from './presetCities.ts';

it('finds every city of every preset by each of its names, and no other in its place', () => {
  for (const country of Object.keys(COUNTRY_PRESETS)) {
    const cities = PRESET_CITIES[country] ?? [];
    // Without this, a preset that has no cities would pass, since the loop below would not run.
    expect(cities.length, country).toBeGreaterThan(0);
    for (const { ar, en, latitude, longitude } of cities) {
      for (const name of [ar, ...en])
        expect(presetCityCoordinates(country, name), name).toEqual({ latitude, longitude });
    }
  }
});

// The same name "طرابلس" gives 34.4367 in "LB" and 32.8872 in "LY", and the bare article "ال" must
// match nothing, so part of a name is not enough.
it.each([
  ['SY', ' دمشق ', 33.5138],
  ['SY', 'لاذقية', 35.5317],
  ['SY', 'السويدا', 32.7089],
  ['SY', 'deir  ez zor', 35.3359],
  ['JO', 'عمّان', 31.9539],
  ['SA', 'مكه', 21.4225],
  ['LB', 'طرابلس', 34.4367],
  ['LY', 'طرابلس', 32.8872],
  ['SY', 'القاهرة', undefined],
  ['SY', 'ال', undefined],
  ['SY', '', undefined],
  ['SY', null, undefined],
  ['FR', 'Paris', undefined],
])('knows where in %s the city "%s" lies', (country, name, latitude) => {
  expect(presetCityCoordinates(country, name)?.latitude).toBe(latitude);
});
