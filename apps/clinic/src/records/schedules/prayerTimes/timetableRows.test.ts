/*
 * Splits timetable texts into rows and joins them again, using the same 24 characters for each day
 * of a year. Reversed rows, damaged rows and months of unusual length show what is sorted, dropped
 * or rejected.
 */
import { expect, it } from 'vitest';
import { daysToMonths, isCompleteTimetable, monthsToDays, timetableId } from './timetableRows';

const DAY = '050006001200150018001930';
const year = (february = 29, march = 31) =>
  [31, february, march, 30, 31, 30, 31, 31, 30, 31, 30, 31].map((days) => DAY.repeat(days));

it('splits a timetable into days, and puts it together again', () => {
  const id = timetableId('SY', 3);
  expect(id).toBe('SY:3:1');
  const days = monthsToDays(id, year());
  expect(days).toHaveLength(366);
  // January's 31 days and 28 of February come before it: 31 + 28 = 59.
  expect(days[59]).toEqual({
    id: 'SY:3:1:2-29',
    timetable_id: id,
    month: 2,
    day: 29,
    fajr: '0500',
    sunrise: '0600',
    dhuhr: '1200',
    asr: '1500',
    maghrib: '1800',
    isha: '1930',
  });
  expect(daysToMonths(days.toReversed())).toEqual(year());
});

it('leaves out incomplete days', () => {
  // The six characters left after 31 days are less than a day and are dropped.
  expect(monthsToDays('', [`${DAY.repeat(31)}050006`])).toHaveLength(31);
  const [first, second, ...others] = monthsToDays('', year());
  if (!first || !second) throw new Error('No days');
  const months = daysToMonths([{ ...first, isha: '193' }, { ...second, day: null }, ...others]);
  // Of 31 days, one has a short `isha` and one no day number, which leaves 29.
  expect(months[0]).toBe(DAY.repeat(29));
});

it.each([
  ['a leap year', year(), true],
  ['another year', year(28), true],
  ['a February of 30 days', year(30), false],
  ['a March of 30 days', year(29, 30), false],
  ['half a day', [`${year()[0]}0500`, ...year().slice(1)], false],
  ['11 months', year().slice(1), false],
])('tells whether a timetable is complete: %s', (_, months, isComplete) => {
  expect(isCompleteTimetable(months)).toBe(isComplete);
});
