/*
 * Compares local time as `localClock` corrects it with what the engine itself reckons once `TZ`
 * names the wanted zone. The expected values must be recorded first, while `Date` is still the
 * engine's; then `TZ` becomes the device's zone and the correction is applied. Corrections are
 * global, so the clock is restored after each test.
 */
import { addDays, differenceInCalendarDays, parseISO, startOfDay, startOfMonth } from 'date-fns';
import { Temporal } from 'temporal-polyfill';
import { afterEach, expect, it } from 'vitest';
import { restoreClock } from '#test/restoreClock';
import { correctLocalTime, hasOtherTime, moveLocalTime } from './localClock';

const EngineDate = Date;
afterEach(restoreClock);

const PARTS = ['FullYear', 'Month', 'Date', 'Day', 'Hours', 'Minutes', 'Seconds', 'Milliseconds'] as const;
const tell = (date: Date) => [date.getTime(), date.getTimezoneOffset(), ...PARTS.map((part) => date[`get${part}`]())];

/**
 * Setters change the date in place and return a number, but the lists below need the date.
 */
const changed = (date: Date, change: (date: Date) => void) => {
  change(date);
  return date;
};

/** What people do with dates, on each side of what their country changed. */
const reckon = () => {
  // Months count from 0, so [2021, 0] is 27 January 2021. Damascus was two hours ahead of UTC
  // then, so 9:30 there was 07:30 UTC; an engine that only knows today's three hours makes it
  // 06:30.
  const days = [
    [1985, 4],
    [2016, 7],
    [2021, 0],
    [2021, 6],
    [2022, 9],
    [2024, 1],
    [2026, 6],
  ] as const;
  return days.flatMap(([year, month]) => {
    const morning = new Date(year, month, 27, 9, 30);
    // Goes through the ways to make or change a date: parts, copies, texts and setters. A text
    // without its "Z" is read as local time. `setFullYear` makes an invalid date valid again,
    // while `setHours` with NaN does the opposite.
    return [
      ...[morning, new Date(morning), startOfDay(morning), startOfMonth(morning), addDays(startOfDay(morning), 3)],
      new Date(morning.toISOString().slice(0, -1)),
      parseISO(morning.toISOString().slice(0, 10)),
      changed(new Date(2026, 11, 28, 7), (date) => date.setFullYear(year, month, 2)),
      changed(new Date(morning), (date) => date.setMonth(month + 60)),
      changed(new Date(Number.NaN), (date) => date.setFullYear(year)),
      changed(new Date(morning), (date) => date.setHours(Number.NaN)),
    ]
      .map(tell)
      .concat([[differenceInCalendarDays(new Date(2026, 11, 28), startOfDay(morning))]]);
  });
};

// The signs of these names are reversed: "Etc/GMT-3" is three hours ahead of UTC.
it.each([
  ['Asia/Damascus', 'Etc/GMT-3'],
  ['Europe/Istanbul', 'Etc/GMT-3'],
  // In winter, with summers of which the engine has not heard.
  ['Africa/Cairo', 'Etc/GMT-2'],
  // After a flight.
  ['Africa/Cairo', 'Asia/Dubai'],
])('reckons in %s as browsers do, though the engine only knows %s', (zone, known) => {
  process.env.TZ = zone;
  const right = reckon();
  process.env.TZ = known;
  // Makes sure that the engine is wrong without the correction; otherwise the comparison below
  // would prove nothing.
  expect(reckon()).not.toEqual(right);

  correctLocalTime(zone);
  expect(reckon()).toEqual(right);
  // The replaced `Date` shares its prototype with the engine's, so checks by libraries that kept
  // the old one still hold.
  expect(new Date()).toBeInstanceOf(EngineDate);
  expect(Date.now()).toBeGreaterThan(0);
});

/**
 * Late enough that the day differs too: 23:30 on the 24th in Berlin, but 01:30 on the 25th in
 * Damascus.
 */
const AT_NIGHT = Date.parse('2026-12-24T22:30:00Z');
/** What is written without naming a zone. */
const write = () => [
  ...reckon(),
  new Intl.DateTimeFormat('en', { dateStyle: 'short', timeStyle: 'short' }).format(AT_NIGHT),
  Intl.DateTimeFormat('en').format(AT_NIGHT),
  new Intl.DateTimeFormat('en', { timeStyle: 'short', timeZone: 'UTC' }).format(AT_NIGHT),
  Temporal.Now.timeZoneId(),
  Temporal.Now.zonedDateTimeISO().timeZoneId,
  Temporal.Now.plainDateISO('Pacific/Apia').equals(Temporal.Now.plainDateISO('Pacific/Niue')),
];

it.each(['Europe/Berlin', 'America/New_York', 'Asia/Tokyo', 'UTC'])(
  'shows a clinic’s time on a device in %s',
  (device) => {
    process.env.TZ = device;
    const ofDevice = write();
    process.env.TZ = 'Asia/Damascus';
    const ofClinic = write();
    process.env.TZ = 'Europe/Paris';
    const ofOtherClinic = write();

    process.env.TZ = device;
    moveLocalTime('Asia/Damascus', device);
    expect(write()).toEqual(ofClinic);
    // Moves straight from one clinic's zone to the next, so nothing remembered of the first may
    // remain, such as its cached offsets.
    moveLocalTime('Europe/Paris', device);
    expect(write()).toEqual(ofOtherClinic);
    moveLocalTime(null, device);
    expect(write()).toEqual(ofDevice);
  },
);

const IN_WINTER = Date.parse('2026-12-24');
/** Here, clocks that differ only in winter will also agree in half a year. */
const IN_APRIL = Date.parse('2027-04-05');
// `hasOtherTime` looks at the given moment and 17 and 34 weeks later. From 5 April 2027 these are
// 2 August and 29 November: Beirut agrees with Riyadh on the first two, and only the last shows
// the difference. An unknown zone counts as no difference.
it.each([
  ['Asia/Damascus', 'Europe/Berlin', IN_WINTER, true],
  // The same in summer alone.
  ['Asia/Damascus', 'Africa/Cairo', IN_WINTER, true],
  ['Asia/Beirut', 'Asia/Riyadh', IN_APRIL, true],
  ['Asia/Damascus', 'Asia/Riyadh', IN_WINTER, false],
  ['Asia/Damascus', 'GMT+03:00', IN_WINTER, false],
  ['Nowhere/City', 'Europe/Berlin', IN_WINTER, false],
])('knows whether clocks differ in %s and %s', (clinic, device, now, isOther) => {
  expect(hasOtherTime(clinic, device, now)).toBe(isOther);
});
