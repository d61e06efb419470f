/*
 * Works out the same dates under two time zones of the process. The named zone gives the expected
 * values, then a second one stands in for an engine with other rules, and the correction must
 * bring the results back to the first. The expectation has to be computed before the zone is
 * switched. Whatever a case changed on the global Date, its prototype and the zone is put back
 * afterwards.
 */
import { addDays, differenceInCalendarDays, parseISO, startOfDay, startOfMonth } from 'date-fns';
import { afterEach, expect, it } from 'vitest';
import { correctLocalTime } from './index.ts';

const home = Intl.DateTimeFormat().resolvedOptions().timeZone;
const EngineDate = Date;
const methods = Object.getOwnPropertyDescriptors(Date.prototype);

afterEach(() => {
  globalThis.Date = EngineDate;
  // Restoring the global name alone would not undo changes made to the methods of the shared
  // prototype.
  Object.defineProperties(Date.prototype, methods);
  process.env.TZ = home;
});

const PARTS = ['FullYear', 'Month', 'Date', 'Day', 'Hours', 'Minutes', 'Seconds', 'Milliseconds'] as const;
/**
 * An invalid date gives NaN throughout, which toEqual accepts as equal to NaN.
 */
const tell = (date: Date) => [date.getTime(), date.getTimezoneOffset(), ...PARTS.map((part) => date[`get${part}`]())];

const changed = (date: Date, change: (date: Date) => void) => {
  change(date);
  return date;
};

/** What people do with dates, on each side of what their country changed. */
const reckon = () => {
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
    // Months count from zero, so [2016, 7] means 27 August 2016, 9:30 local time.
    const morning = new Date(year, month, 27, 9, 30);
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
  // If both zones gave the same values, the last comparison would pass without any correction.
  expect(reckon()).not.toEqual(right);

  correctLocalTime(zone);
  expect(reckon()).toEqual(right);
  expect(new Date()).toBeInstanceOf(EngineDate);
  expect(Date.now()).toBeGreaterThan(0);
});
