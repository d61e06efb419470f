/*
 * Checks both ways to the six times of a local date, calculation and published timetable, against
 * printed calendars and the sun's own position. Most tests go through two helpers: one asks for
 * the times of a named place, the other turns the instants into that place's clock times, in the
 * order of `PRAYERS`. The table of timetable countries is replaced for all tests here, so Turkey
 * reads a timetable unless a method is passed.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { Temporal } from 'temporal-polyfill';
import { expect, it, vi } from 'vitest';
import {
  getPrayerTimes,
  getPrayerTimesWith,
  PolarDayNightError,
  PRAYERS,
  SolarDay,
  TimetableUnavailableError,
} from './core.ts';

// Vitest moves this call above the imports. It has to run first, since `TIMETABLE_COUNTRIES` takes
// the keys of this table once, when its module loads. The real table is empty, so without the mock
// Turkey would be calculated.
vi.mock('./timetableCountries.ts', () => ({
  PUBLISHED_TIMETABLES: {
    TR: {
      baseUtcOffset: 3,
      cities: [
        { name: 'إسطنبول', latitude: 41.01, longitude: 28.98 },
        { name: 'أنقرة', latitude: 39.93, longitude: 32.86 },
      ],
    },
  },
}));

const nowhere = { months: () => undefined };
const PLACES = {
  Damascus: { country: 'SY', timeZone: 'Asia/Damascus', latitude: 33.5138, longitude: 36.2765 },
  Mecca: { country: 'SA', timeZone: 'Asia/Riyadh', latitude: 21.4225, longitude: 39.8262 },
  Cairo: { country: 'EG', timeZone: 'Africa/Cairo', latitude: 30.0444, longitude: 31.2357 },
  Apia: { country: 'WS', timeZone: 'Pacific/Apia', latitude: -13.8333, longitude: -171.7667 },
  Tromsø: { country: 'NO', timeZone: 'Europe/Oslo', latitude: 69.6492, longitude: 18.9553 },
  Ankara: { country: 'TR', timeZone: 'Europe/Istanbul', latitude: 39.93, longitude: 32.86 },
} as const;

/**
 * A place is passed twice, as coordinates and as options, because it also carries its country and
 * time zone.
 */
const timesOn = (
  name: keyof typeof PLACES,
  day: string,
  timetables = nowhere as Parameters<typeof getPrayerTimes>[2]['timetables'],
) => getPrayerTimes(Temporal.PlainDate.from(day), PLACES[name], { ...PLACES[name], timetables });
const clockOf = (name: keyof typeof PLACES, times: ReturnType<typeof timesOn>) =>
  PRAYERS.map((prayer) => times[prayer].toZonedDateTimeISO(PLACES[name].timeZone));

it.each([
  // As these cities' calendars print them.
  ['Cairo', '2024-06-21', '04:08 05:54 12:57 16:33 19:59 21:32'],
  ['Cairo', '2024-01-01', '05:18 06:51 11:59 14:47 17:05 18:28'],
  ['Mecca', '2024-06-21', '04:11 05:39 12:23 15:42 19:06 20:36'],
  ['Mecca', '2024-01-01', '05:37 06:58 12:24 15:29 17:50 19:20'],
  // In Ramadan isha is two hours after sunset.
  ['Mecca', '2024-03-20', '05:08 06:25 12:28 15:53 18:32 20:32'],
  // Sunrise and sunset stand so in almanacs; fajr and isha follow from the angles of the Egyptian method.
  ['Damascus', '2024-06-21', '03:31 05:25 12:38 16:21 19:48 21:28'],
  ['Damascus', '2024-12-21', '05:59 07:35 12:34 15:13 17:31 18:58'],
  // Samoa's clocks are a day ahead of the sun.
  ['Apia', '2024-06-21', '05:33 06:50 12:30 15:43 18:08 19:20'],
] as const)('knows the times of %s on %s within two minutes', (name, day, expected) => {
  const times = clockOf(name, timesOn(name, day));
  expected.split(' ').forEach((text, index) => {
    const known = Temporal.PlainDateTime.from(`${day}T${text}`).toZonedDateTime(PLACES[name].timeZone);
    // A missing time counts as 0, decades away from the known one, and so fails the comparison.
    const apart = Math.abs(known.epochMilliseconds - (times[index]?.epochMilliseconds ?? 0)) / MINUTE_MS;
    expect(apart, PRAYERS[index]).toBeLessThanOrEqual(2);
  });
});

// Apia is the hard case: the calculation has to shift the date it hands to adhan, or the prayers
// would fall on the following local day.
it('keeps the prayers of each day of a year in their order and on that day', () => {
  for (const name of ['Damascus', 'Apia'] as const) {
    for (let date = Temporal.PlainDate.from('2027-01-01'); date.year === 2027; date = date.add({ days: 1 })) {
      const times = clockOf(name, timesOn(name, date.toString()));
      expect(
        times.every((time) => time.toPlainDate().equals(date)),
        date.toString(),
      ).toBe(true);
      expect(times).toEqual([...times].sort(Temporal.ZonedDateTime.compare));
    }
  }
});

// `SolarDay` has its own formulas while the prayer times come from adhan, so each checks the other
// at the turning points of the year.
it('has the sun rise and set within two minutes of the prayer times that follow it', () => {
  for (const day of ['2027-03-20', '2027-06-21', '2027-09-23', '2027-12-21']) {
    const sun = new SolarDay(Temporal.PlainDate.from(day), PLACES.Damascus);
    const { sunrise, maghrib } = timesOn('Damascus', day);
    expect(Math.abs((sun.sunrise ?? 0) - sunrise.epochMilliseconds)).toBeLessThan(120_000);
    expect(Math.abs((sun.sunset ?? 0) - maghrib.epochMilliseconds)).toBeLessThan(120_000);
  }
});

it('knows no sunrise and no sunset where the sun stays up all day', () => {
  expect(new SolarDay(Temporal.PlainDate.from('2027-06-21'), PLACES.Tromsø)).toMatchObject({
    sunrise: null,
    sunset: null,
  });
});

it.each(['2027-06-21', '2027-12-21'])('has no times where the sun does not set or rise, on %s', (day) => {
  expect(() => timesOn('Tromsø', day)).toThrow(PolarDayNightError);
  // Near the equinox the sun rises and sets even in Tromsø: the error depends on the day, not on
  // the place alone.
  expect(timesOn('Tromsø', '2027-03-20').fajr).toBeDefined();
});

it('takes the published times of the nearest city where a country has them, and says when they are missing', () => {
  // Six times of four digits make 24 characters a day. Each month gets 28 days, so any later day
  // is missing.
  const day = '053107001230153018001930';
  const months = Array.from({ length: 12 }, () => day.repeat(28));
  const timetables = {
    months: (country: string, cityIndex: number) => (country === 'TR' && cityIndex === 1 ? months : undefined),
  };
  const written = (on: string) =>
    clockOf('Ankara', timesOn('Ankara', on, timetables)).map((time) =>
      time.toPlainTime().toString({ smallestUnit: 'minute' }),
    );
  // 05:31 is read at UTC+3, stored as 02:31 UTC, and is 05:31 again on Istanbul's clock.
  expect(written('2027-02-28')).toEqual(['05:31', '07:00', '12:30', '15:30', '18:00', '19:30']);
  // The timetable is that of a year without this day.
  expect(written('2028-02-29')).toEqual(written('2028-02-28'));
  // Day 29 would start at character 672, just where the month's text ends. Only 29 February falls
  // back to the day before, so this lookup finds nothing.
  expect(() => timesOn('Ankara', '2027-03-29', timetables)).toThrow(TimetableUnavailableError);
  expect(() => timesOn('Ankara', '2027-03-01')).toThrow(TimetableUnavailableError);
});

it('calculates the times of such a country when a method is chosen', () => {
  const options = { ...PLACES.Ankara, timetables: nowhere };
  const calculated = getPrayerTimesWith(
    { method: 'turkey' },
    Temporal.PlainDate.from('2027-03-01'),
    PLACES.Ankara,
    options,
  );
  // At 32.86° east, mean noon is 12:00 less 131 minutes, about 09:49 UTC, and in early March the
  // sun is some 12 minutes late.
  expect(calculated.dhuhr.toString()).toMatch(/^2027-03-01T10:0\d/);
});
