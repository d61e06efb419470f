/*
 * Searches the whole list with folded spellings, Arabic digits and stray spaces, and expects
 * exactly one country each time.
 */
import { expect, it } from 'vitest';
import { listCountries, searchCountries } from './countryList.ts';

it.each([
  ['الاردن', 'JO'],
  ['امارات', 'AE'],
  [' سوريه', 'SY'],
  ['+٩٦٢', 'JO'],
  ['Jordan', 'JO'],
])('finds the country that is typed as "%s"', (typed, code) => {
  expect(searchCountries(listCountries(), typed).map((country) => country.code)).toEqual([code]);
});
