/*
 * Checks how local days, weekly hours and blocked times become instants, above all where a clock
 * change makes a day 23 or 25 hours long. `testSchedule` converts between instants and the clock
 * times of a zone, so the cases can be written and compared as local text. The tables go from the
 * bounds of one day through steps over several days to open windows, and end with blocked times
 * that cover whole days.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import { daily, testSchedule } from '#test/testSchedule';
import { blockedTimeInterval, toSchedulingBlockedTime } from './blockedTimes';
import type { Interval } from './interval';
import {
  dayAfter,
  dayBounds,
  externalCommitmentIntervalsForRange,
  localDayOf,
  localDaysOf,
  memberOpenWindowsForRange,
  openWindowsForRange,
} from './openWindows';

/**
 * Writes both ends with their local date, so a window that is off by an hour or lands on the wrong
 * day shows in the text.
 */
const writeIn = (zone: string, intervals: readonly Interval[]) =>
  intervals.map(({ start, end }) => [start, end].map(testSchedule(zone).read).join(' – '));

// A short day needn't begin late: Cairo and Beirut skip midnight itself and begin at 01:00, while
// Hebron's day of 23 hours still begins at 00:00. Damascus stands for a zone where the day keeps
// its 24 hours.
it.each([
  // The clocks go forward at midnight: the day begins at one o'clock.
  ['Africa/Cairo', '2027-04-30', 23, '2027-04-30 01:00'],
  ['Africa/Cairo', '2027-10-28', 25, '2027-10-28 00:00'],
  ['Asia/Beirut', '2027-03-28', 23, '2027-03-28 01:00'],
  ['Asia/Beirut', '2027-10-30', 25, '2027-10-30 00:00'],
  ['Asia/Hebron', '2027-03-27', 23, '2027-03-27 00:00'],
  ['Asia/Damascus', '2027-03-27', 24, '2027-03-27 00:00'],
])('in %s, %s has %i hours and begins at %s', (zone, day, hours, beginning) => {
  const { start, end } = dayBounds(day, zone);
  expect((end - start) / HOUR_MS).toBe(hours);
  expect(testSchedule(zone).read(start)).toBe(beginning);
  // The end is exclusive: the last millisecond before it is still on the day, but the end itself
  // is on the next one, just as the millisecond before the start is on the previous one.
  expect([start - 1, start, end - 1, end].map((instant) => localDayOf(instant, zone) === day)).toEqual([
    false,
    true,
    true,
    false,
  ]);
});

// Counting in steps of 24 hours would go wrong here. From midnight on 27 October, 168 hours in
// Cairo lead only to 23:00 on 2 November, because 28 October has 25 hours; 3 November is expected.
it.each([
  ['Africa/Cairo', '2027-10-27', 7, '2027-11-03'],
  ['Africa/Cairo', '2027-05-02', -7, '2027-04-25'],
  ['Asia/Damascus', '2027-03-06', 0, '2027-03-06'],
])('in %s, finds the day that is %s and %i days, also where clocks change between them', (zone, day, days, found) => {
  expect(dayAfter(dayBounds(day, zone).start, days, zone)).toEqual(dayBounds(found, zone));
});

// Each day is looked up from the end of the one before, so a wrong bound would repeat or skip a
// day somewhere in the year.
it.each(['Africa/Cairo', 'Asia/Beirut', 'Asia/Hebron', 'America/Santiago'])('walks through a year in %s', (zone) => {
  const year = { start: dayBounds('2027-01-01', zone).start, end: dayBounds('2027-12-31', zone).end };
  const days = localDaysOf(year, zone);
  expect(days).toHaveLength(365);
  // The length alone could hide a day that comes twice while another is left out, so the distinct
  // dates are counted too.
  expect(new Set(days.map(({ start }) => localDayOf(start, zone))).size).toBe(365);
});

const weekday = (dayOfWeek: string, startsAt: string, endsAt: string) => ({ dayOfWeek, startsAt, endsAt });

// For the night shifts to come out as one window, an end at 23:59 has to reach midnight, where the
// period from 00:00 takes over. In Hebron, 02:30 doesn't exist on 27 March and becomes 03:30,
// while the end at 10:00 stays where it is.
it.each([
  [
    'joins periods that touch, however the weekday is written',
    'Asia/Damascus',
    [weekday('monday', '09:00:00', '13:00:00'), weekday('Monday', '13:00:00', '17:00:00')],
    ['2027-03-06', '2027-03-16'],
    ['2027-03-08 09:00 – 2027-03-08 17:00', '2027-03-15 09:00 – 2027-03-15 17:00'],
  ],
  [
    'gives whole periods, but none that only touches',
    'Asia/Damascus',
    daily('09:00-13:00', '14:00-17:00'),
    ['2027-03-06 13:00', '2027-03-06 15:00'],
    ['2027-03-06 14:00 – 2027-03-06 17:00'],
  ],
  [
    'leaves out a period that ends before it starts',
    'Asia/Damascus',
    daily('22:00-02:00'),
    ['2027-03-06', '2027-03-09'],
    [],
  ],
  [
    'has no hole at midnight in a night shift',
    'Asia/Damascus',
    daily('00:00-02:00', '18:00-23:59'),
    ['2027-03-06 23:00', '2027-03-07 01:00'],
    ['2027-03-06 18:00 – 2027-03-07 02:00'],
  ],
  [
    'has no hole in a night shift where the clocks skip midnight',
    'Asia/Beirut',
    daily('00:00-02:00', '18:00-23:59'),
    ['2027-03-27 23:00', '2027-03-28 01:30'],
    ['2027-03-27 18:00 – 2027-03-28 02:00'],
  ],
  [
    'moves a beginning that the clocks skip',
    'Asia/Hebron',
    daily('02:30-10:00'),
    ['2027-03-27 04:00', '2027-03-27 05:00'],
    ['2027-03-27 03:30 – 2027-03-27 10:00'],
  ],
])('%s', (_name, zone, hours, [from = '', to = ''], expected) => {
  const { at } = testSchedule(zone);
  expect(writeIn(zone, openWindowsForRange(hours, zone, at(from), at(to)))).toEqual(expected);
});

// Null means that no row belongs to the member, and an empty list that the member has hours, but
// none in the range. Lina works on Fridays, and the range from 6 to 8 March covers only a Saturday
// and a Sunday.
it("distinguishes a member without own hours from one who doesn't work then", () => {
  const zone = 'Asia/Damascus';
  const { at } = testSchedule(zone);
  const [from, to] = [at('2027-03-06'), at('2027-03-08')];
  // The row carries both ids, so it can serve as a member's hours and as an outside commitment.
  const friday = { ...weekday('friday', '09:00:00', '12:00:00'), memberId: 'lina', userId: 'lina' };
  expect(memberOpenWindowsForRange([friday], 'sami', zone, from, to)).toBeNull();
  expect(memberOpenWindowsForRange([friday], null, zone, from, to)).toBeNull();
  expect(memberOpenWindowsForRange([friday], 'lina', zone, from, to)).toEqual([]);
  // Commitments make no such distinction: somebody without any gets an empty list, not null.
  expect(externalCommitmentIntervalsForRange([friday], 'sami', zone, from, at('2027-03-13'))).toEqual([]);
  expect(writeIn(zone, externalCommitmentIntervalsForRange([friday], 'lina', zone, from, at('2027-03-13')))).toEqual([
    '2027-03-12 09:00 – 2027-03-12 12:00',
  ]);
});

// The hours needn't match the real length of the days: 27 and 28 March last 47 hours in Beirut,
// yet a block of 48 must end at midnight on the 29th and not take in that day too. A block of no
// length still covers its day.
it.each([
  ['an ordinary day', 'Asia/Damascus', '2027-03-06', 24, '2027-03-07 00:00'],
  ['a day and a second', 'Asia/Damascus', '2027-03-06', 24 + 1 / 3600, '2027-03-08 00:00'],
  ['no time at all', 'Asia/Damascus', '2027-03-06', 0, '2027-03-07 00:00'],
  ['a long day', 'Africa/Cairo', '2027-10-28', 24, '2027-10-29 00:00'],
  ['days around a short one', 'Asia/Beirut', '2027-03-27', 48, '2027-03-29 00:00'],
])('blocks whole days for %s', (_name, zone, day, hours, end) => {
  const { blocked, at } = testSchedule(zone);
  const interval = blockedTimeInterval(blocked(day, hours * 60, { isAllDay: true }), zone);
  expect(writeIn(zone, [interval])).toEqual(writeIn(zone, [{ start: at(day), end: at(end) }]));
});

it.each([
  // Stored at 00:00 and 23:59:59.999, which lie 25 hours apart: the Friday after it stays open.
  ['2027-10-28', '2027-10-29', '2027-10-28 00:00 – 2027-10-29 00:00'],
  ['2027-10-27', '2027-10-30', '2027-10-27 00:00 – 2027-10-30 00:00'],
  [null, null, '2027-10-28 00:00 – 2027-10-28 23:59'],
])('reads a stored closure from %s to before %s', (start_date, end_date, expected) => {
  const zone = 'Africa/Cairo';
  const stored = { id: 'x', member_id: null, reason: null, start_date, end_date };
  // The instants are the same for each row, so the stored dates decide where they are given.
  // Without them the instants count: 21:00 UTC is midnight in Cairo at three hours ahead, and
  // 21:59 UTC is 23:59 at two, after the clocks went back.
  const times = { starts_at: '2027-10-27T21:00:00.000Z', ends_at: '2027-10-28T21:59:59.999Z' };
  const interval = blockedTimeInterval(toSchedulingBlockedTime({ ...stored, ...times }, zone), zone);
  expect(writeIn(zone, [interval])).toEqual([expected]);
});
