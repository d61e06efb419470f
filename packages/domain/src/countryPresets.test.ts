import { expect, it } from 'vitest';
import { clinicTimeZone } from './countryPresets.ts';

it.each([
  ['SY', 'Asia/Damascus', 'Asia/Damascus'],
  // Opened on a computer abroad.
  ['SY', 'Europe/Berlin', 'Asia/Damascus'],
  ['EG', null, 'Africa/Cairo'],
  ['TR', 'Europe/Istanbul', 'Europe/Istanbul'],
  ['TR', '', null],
  // Nothing tells whether the clinic stood where it was opened.
  [null, 'Europe/Berlin', null],
])('knows the clocks of a clinic in %s that was opened in %s', (country, stored, zone) => {
  expect(clinicTimeZone(country, stored)).toBe(zone);
});
