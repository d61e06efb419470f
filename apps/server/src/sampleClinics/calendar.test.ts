/*
 * Checks that a clinic's local opening hour becomes the right UTC instant in summer, in winter and
 * on the day the clocks change.
 */
import { expect, it } from 'vitest';
import { makeCalendar, offsetsIn } from './calendar.ts';

it.each([
  ['Asia/Dubai', '2026-07-01', '06:00'],
  ['Africa/Cairo', '2026-07-01', '07:00'],
  ['Africa/Cairo', '2026-12-01', '08:00'],
  // Clocks go forward at midnight.
  ['Africa/Cairo', '2026-04-24', '07:00'],
])('opens at ten by the clocks of %s on %s', (zone, date, utc) => {
  // At 22:30 UTC on May 10 it is already May 11 in both zones, so day 0 must follow the local
  // date.
  const { at, dateOf, dayOf, endOf } = makeCalendar(new Date('2026-05-10T22:30:00Z'), offsetsIn(zone));
  expect(dateOf(0)).toBe('2026-05-11');
  expect(at(dayOf(date), 10 * 60)).toBe(`${date}T${utc}:00.000Z`);
  expect(endOf(dayOf(date)) > at(dayOf(date), 23 * 60)).toBe(true);
});
