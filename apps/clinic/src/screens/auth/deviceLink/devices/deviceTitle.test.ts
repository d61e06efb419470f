/*
 * Checks how the session list words a device, its place and its last activity, with table-driven
 * cases that call the pure helpers directly. The device cases run down the fallbacks of
 * deviceTitle, from a marketing name to the wording for an unknown device. The times are measured
 * against one fixed noon, so the results don't depend on when the tests run.
 */
import { expect, it } from 'vitest';
import { deviceTitle } from './deviceTitle';
import { lastSeen } from './lastSeen';
import { placeName } from './placeName';

it.each([
  [{ vendor: 'samsung', model: 'SM-A556B', marketingName: 'Galaxy A55' }, 'Galaxy A55'],
  [{ vendor: 'samsung', model: 'SM-A556B' }, 'Samsung SM-A556B'],
  [{ vendor: 'xiaomi', model: 'XIAOMI 14' }, 'XIAOMI 14'],
  [{ vendor: 'apple', model: 'iPad Air' }, 'iPad Air'],
  [{ vendor: 'acme', model: 'X1' }, 'X1'],
  [{ client: 'Firefox', os: 'Linux' }, 'Firefox على Linux'],
  [{ client: 'Quorvelane', os: 'Android' }, 'كورفيلان على Android'],
  [{ os: 'Linux' }, 'Linux'],
  [{ vendor: 'nokia' }, 'Nokia'],
  [{}, 'جهاز غير معروف'],
])('%j is called %s', (described, title) => {
  // A client or system that a case leaves out becomes 'Unknown', which isKnown filters out; so {
  // vendor: 'nokia' } falls through to the maker's name.
  const { vendor, model, marketingName, client = 'Unknown', os = 'Unknown' } = described as Record<string, string>;
  const device = { kind: 'unknown', vendor, model, marketingName };
  const named = (name: string) => ({ name, version: undefined });
  expect(deviceTitle({ device, client: named(client), os: named(os) })).toBe(title);
});

it.each([
  [{ countryCode: 'JO', city: 'عمّان' }, 'الأردن، عمّان'],
  [{ countryCode: 'JO' }, 'الأردن'],
  [{ countryCode: 'not a code', city: 'عمّان' }, 'not a code، عمّان'],
  [{ city: 'عمّان' }, undefined],
  [undefined, undefined],
])('%j is the place %s', (location, name) => expect(placeName(location)).toBe(name));

// The first two cases sit on either side of the three-minute limit: 179 seconds give null, 180
// give -3 minutes.
it.each([
  ['2026-12-27T11:57:01', null],
  ['2026-12-27T11:57:00', { value: -3, unit: 'minute' }],
  ['2026-12-26T13:00:00', { value: -23, unit: 'hour' }],
  ['2026-12-20T12:00:00', { value: -1, unit: 'week' }],
  ['2026-08-20T12:00:00', { value: -4, unit: 'month' }],
])('tells how long ago a device was seen: %s is %j', (seenAt, time) =>
  expect(lastSeen(new Date(seenAt), new Date('2026-12-27T12:00:00'))).toEqual(time),
);
