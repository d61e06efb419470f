/*
 * Tests which prayers fall on a day and at which wall-clock minute, including days on which the
 * clocks change. Each test sets the time zone of the process, since days and minutes are taken in
 * the device's local time.
 */
import { afterEach, expect, it } from 'vitest';
import type { PrayerLocation } from '#/records/schedules/prayerTimes/prayerLocation';
import { prayerLinesOf } from './prayerLines';

const home = process.env.TZ;
afterEach(() => {
  process.env.TZ = home;
});

const damascus = { country: 'SY', timeZone: 'Asia/Damascus', latitude: 33.5138, longitude: 36.2765 };
const hebron = { country: 'PS', timeZone: 'Asia/Hebron', latitude: 31.5326, longitude: 35.0998 };

/**
 * A date text with a time but no zone is read as local time, so noon lies within the wanted day.
 * Minute 306 is written as 5:06.
 */
const linesOf = (location: PrayerLocation, day: string) =>
  prayerLinesOf(location, new Date(`${day}T12:00`))
    .map(({ kind, minute }) => `${kind} ${Math.floor(minute / 60)}:${String(minute % 60).padStart(2, '0')}`)
    .join(' ');

it.each([
  ['a Thursday', damascus, '2026-12-24', 'fajr 6:00 dhuhr 12:35 asr 15:14 maghrib 17:32 isha 18:59'],
  ['a Friday', hebron, '2027-03-26', 'fajr 4:08 jumuah 11:46 asr 15:16 maghrib 17:55 isha 19:14'],
  ['a day of 23 hours', hebron, '2027-03-27', 'fajr 5:06 dhuhr 12:46 asr 16:16 maghrib 18:55 isha 20:15'],
  ['a day of 25 hours', hebron, '2027-10-30', 'fajr 4:24 dhuhr 11:24 asr 14:29 maghrib 16:53 isha 18:12'],
])('lists the prayers of %s by wall-clock time', (_, location, day, expected) => {
  // It must be set before `linesOf` creates a date.
  process.env.TZ = location.timeZone;
  expect(linesOf(location, day)).toBe(expected);
});

// The day is the device's, not the place's, so the list starts with dhuhr and the fajr of the next
// morning in Damascus comes last, at 23:46.
it('lists the prayers that begin on a day of the device, also in a distant time zone', () => {
  process.env.TZ = 'America/Sao_Paulo';
  expect(linesOf(damascus, '2026-12-01')).toBe('dhuhr 6:25 asr 9:08 maghrib 11:27 isha 12:52 fajr 23:46');
});
