/*
 * Checks which blocks of time a date and a span yield, and when the cache of calculated days is
 * used. Turkey, with one city, is the only country with a published timetable here, so the Syrian,
 * Egyptian and Norwegian places are calculated. The cache belongs to the module and is shared by
 * all tests.
 */
import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { expect, it, vi } from 'vitest';
import { Temporal } from '#/utils/plainDates';
import { prayerBlocksInRange, prayerBlocksOnDate } from './prayerBlocks';
import type { PrayerLocation } from './prayerLocation';

vi.mock('@quorvelane/prayer-times/timetableCountries', () => ({
  PUBLISHED_TIMETABLES: {
    TR: { baseUtcOffset: 3, cities: [{ name: 'أنقرة', latitude: 39.93, longitude: 32.86 }] },
  },
}));

const damascus = { country: 'SY', timeZone: 'Asia/Damascus', latitude: 33.5138, longitude: 36.2765 };
const cairo = { country: 'EG', timeZone: 'Africa/Cairo', latitude: 30.0444, longitude: 31.2357 };
const tromsø = { country: 'NO', timeZone: 'Europe/Oslo', latitude: 69.6492, longitude: 18.9553 };

const lengths = (location: PrayerLocation, date: string) =>
  prayerBlocksOnDate(location, date).map(({ kind, startsAt, endsAt }) => `${kind} ${(endsAt - startsAt) / MINUTE_MS}`);

// The last two rows end empty in the same way: a RangeError, from the missing sunset or from
// parsing 30 February, leaves the day without blocks.
it.each([
  ['a Thursday', damascus, '2026-12-24', ['fajr 20', 'dhuhr 20', 'asr 20', 'maghrib 20', 'isha 20']],
  ['a Friday', damascus, '2026-12-25', ['fajr 20', 'jumuah 60', 'asr 20', 'maghrib 20', 'isha 20']],
  [
    'the Friday on which clocks are changed',
    cairo,
    '2027-04-30',
    ['fajr 20', 'jumuah 60', 'asr 20', 'maghrib 20', 'isha 20'],
  ],
  ['a day without a sunset', tromsø, '2027-06-21', []],
  ['no date', damascus, '2027-02-30', []],
])('blocks the prayers of %s', (_, location, date, expected) => {
  expect(lengths(location, date)).toEqual(expected);
});

it('finds what overlaps a span, however little, and not what only touches it', () => {
  const [, , asr, maghrib] = prayerBlocksOnDate(damascus, '2026-12-24');
  if (!asr || !maghrib) throw new Error('No prayers');
  const kinds = (start: number, end: number) => prayerBlocksInRange(damascus, start, end).map(({ kind }) => kind);
  // This span runs exactly from the end of one block to the start of the next; both comparisons
  // are strict, so neither is found.
  expect(kinds(asr.endsAt, maghrib.startsAt)).toEqual([]);
  expect(kinds(asr.endsAt - 1, maghrib.startsAt + 1)).toEqual(['asr', 'maghrib']);
  expect(kinds(asr.startsAt + 1, asr.endsAt - 1)).toEqual(['asr']);
});

// Kiritimati is 14 hours ahead of UTC and Pago Pago 11 behind, close to both limits that
// `prayerBlocksInRange` allows for.
it.each(['Asia/Damascus', 'Pacific/Kiritimati', 'Pacific/Pago_Pago'])(
  'leaves out no prayer of two days in %s',
  (timeZone) => {
    const location = { ...damascus, timeZone };
    const start = Temporal.ZonedDateTime.from(`2026-12-24T00:00[${timeZone}]`).epochMilliseconds;
    const blocks = prayerBlocksInRange(location, start, start + 2 * DAY_MS);
    // Two days of five prayers. For Damascus the search visits five dates, 22 to 26 December, and
    // the comparison with the span has to drop the rest.
    expect(blocks).toHaveLength(10);
    expect(blocks).toEqual([...blocks].sort((one, other) => one.startsAt - other.startsAt));
  },
);

it('caches the days that it has calculated, and clears the cache after a thousand', () => {
  const first = prayerBlocksOnDate(damascus, '2030-01-01');
  // The key is made of the location's values, so a copy of the object finds the same array.
  expect(prayerBlocksOnDate({ ...damascus }, '2030-01-01')).toBe(first);
  const day = Temporal.PlainDate.from('2030-01-01');
  // Together with the first date these are 1001 days, one more than the cache holds, so it is
  // emptied on the way at least once.
  for (let days = 1; days <= 1000; days++) prayerBlocksOnDate(damascus, day.add({ days }).toString());
  expect(prayerBlocksOnDate(damascus, '2030-01-01')).not.toBe(first);
});

it('waits for the timetable of a country that publishes one', () => {
  const ankara = { country: 'TR', timeZone: 'Europe/Istanbul', latitude: 39.93, longitude: 32.86 };
  const months = Array.from({ length: 12 }, () => '053107001230153018001930'.repeat(31));
  expect(lengths(ankara, '2026-12-24')).toEqual([]);
  const timetable = { id: 'TR:0:1', country: 'TR', cityIndex: 0, months };
  expect(lengths({ ...ankara, timetable }, '2026-12-24')).toHaveLength(5);
  // The nearest city has index 0, so a timetable for index 1 is not handed over, and the result is
  // the same as without one.
  expect(lengths({ ...ankara, timetable: { ...timetable, id: 'TR:1:1', cityIndex: 1 } }, '2026-12-24')).toEqual([]);
});
