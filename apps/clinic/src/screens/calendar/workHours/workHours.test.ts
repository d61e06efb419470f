/*
 * Checks the calendar's working hours from text to screen. `schedule` turns strings into a state,
 * `shadedOn` and `markersOn` flatten the day profile into short strings, and the tables compare
 * those. With 96 rows a row is 15 minutes, so 09:00 is row 36. The later tests cover intersecting
 * two schedules, the open-day mask, the profile cache and the Arabic boundary labels.
 */
import { expect, it } from 'vitest';
import type { WeeklyHours } from '#/records/schedules/weeklyHours';
import { arabicOrdinal } from '#/utils/arabicOrdinal';
import { boundaryLabelParts, boundaryLabelText } from './boundaryLabels';
import { getDayProfile } from './dayProfile';
import { buildWorkScheduleState, intersectWithMember, openDayMaskFromSchedule } from './workSchedule';

/** Parses working periods such as "sunday 09:00-13:00". */
const hours = (...periods: string[]): WeeklyHours[] =>
  periods.map((period) => {
    // Splits on spaces and hyphens alike. Parts that are absent become empty strings, so the table
    // below can pass on incomplete periods.
    const [dayOfWeek = '', startsAt = '', endsAt = ''] = period.split(/[ -]/);
    return { dayOfWeek, startsAt, endsAt };
  });
const schedule = (...periods: string[]) => buildWorkScheduleState(hours(...periods));

const SUNDAY = 0;
const MONDAY = 1;
/**
 * Mixes capitals, seconds and a later period put first on purpose: the expected rows hold only if
 * reading tolerates these and the state sorts by start.
 */
const TWO_PERIODS = schedule('Sunday 16:00:00-20:00:00', 'Sunday 09:00:00-13:00:00');

/**
 * `to` is exclusive: '0-36' leaves row 36, from 09:00, unshaded.
 */
const shadedOn = (state: typeof TWO_PERIODS, weekday: number) =>
  getDayProfile(state, weekday, 96).nonWorkingRanges.map(({ from, to }) => `${from}-${to}`);
const markersOn = (state: typeof TWO_PERIODS, weekday: number) =>
  getDayProfile(state, weekday, 96).boundaries.map(({ row, kind, period }) => `${row} ${kind} ${period}`);

// 09:10 is minute 550, within row 36, and shading runs on to row 37. Invalid periods still count
// as a schedule, so the day is closed, whereas an empty list shades nothing. An end of 23:59
// leaves no shaded row before midnight.
it.each([
  ['two periods a day', TWO_PERIODS, SUNDAY, ['0-36', '52-64', '80-96']],
  ['no hours at all', schedule(), SUNDAY, []],
  ['a day without periods', TWO_PERIODS, MONDAY, ['0-96']],
  ['a period from the middle of a row', schedule('sunday 09:10-13:00'), SUNDAY, ['0-37', '52-96']],
  ['invalid hours', schedule('sunday 09:00', 'sunday 13:00-09:00', ' 09:00-13:00'), SUNDAY, ['0-96']],
  ['hours until midnight', schedule('sunday 16:00-23:59'), SUNDAY, ['0-64']],
])('shades non-working time: %s', (_, state, weekday, ranges) => {
  expect(shadedOn(state, weekday)).toEqual(ranges);
});

// Touching periods share one marker, the end of the first. Monday 0-2 continues Sunday's evening
// only if that reaches midnight; its end is then row 8 and the count starts again at 20:30, row
// 82.
it.each([
  ['two', TWO_PERIODS, SUNDAY, ['36 day-start 1', '52 period-end 1', '64 period-start 2', '80 day-end 2']],
  ['one, until midnight', schedule('sunday 09:10-23:59'), SUNDAY, ['37 day-start 1']],
  [
    'two that touch',
    schedule('sunday 9-12', 'sunday 12-15'),
    SUNDAY,
    ['36 day-start 1', '48 period-end 1', '60 day-end 2'],
  ],
  ['none', TWO_PERIODS, MONDAY, []],
  [
    'a night over midnight, which belongs to the evening before',
    schedule('sunday 20:30-23:59', 'monday 0-2', 'monday 20:30-23:59'),
    MONDAY,
    ['8 day-end 1', '82 day-start 1'],
  ],
  ['early work after a free evening', schedule('sunday 9-12', 'monday 0-2'), MONDAY, ['0 day-start 1', '8 day-end 1']],
])('marks where the periods of a day begin and end: %s', (_, state, weekday, markers) => {
  expect(markersOn(state, weekday)).toEqual(markers);
});

// With the break, 9-12 and 11-15 give 11-12, rows 44 to 48, while 14-18 gives 14-15, rows 56 to
// 60.
it.each([
  ['both work', ['sunday 09:00-17:00'], ['sunday 13:00-20:00'], ['0-52', '68-96']],
  ['the clinic has a break', ['sunday 9-12', 'sunday 14-18'], ['sunday 11-15'], ['0-44', '48-56', '60-96']],
  ['the clinic is closed', ['monday 09:00-17:00'], ['sunday 13:00-20:00'], ['0-96']],
  ['the member has other days', ['sunday 09:00-17:00'], ['monday 13:00-20:00'], ['0-96']],
  ['the member follows the clinic', ['sunday 09:00-17:00'], [], ['0-36', '68-96']],
  ['the clinic has no hours', [], ['sunday 13:00-20:00'], ['0-52', '80-96']],
])('intersects the clinic’s hours with a member’s: %s', (_, clinic, member, ranges) => {
  expect(shadedOn(intersectWithMember(schedule(...clinic), schedule(...member)), SUNDAY)).toEqual(ranges);
});

// Sunday to Thursday is 1 + 2 + 4 + 8 + 16 = 31.
it.each([
  ['from Sunday to Thursday', ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday'].map((day) => `${day} 9-17`), 31],
  ['on Saturday', ['saturday 9-17'], 64],
  ['always, without working hours', [], 127],
  ['never', ['sunday 17-9'], 0],
])('computes the mask of open days: %s', (_, periods, mask) => {
  expect(openDayMaskFromSchedule(schedule(...periods))).toBe(mask);
});

it('caches the profile of a weekday', () => {
  // `toBe` demands the same object, not merely an equal one.
  expect(getDayProfile(TWO_PERIODS, SUNDAY, 96)).toBe(getDayProfile(TWO_PERIODS, SUNDAY, 96));
  // The row count must be part of what the cache distinguishes: at 30 minutes a row, 09:00 is row
  // 18 and not 36.
  expect(getDayProfile(TWO_PERIODS, SUNDAY, 48).nonWorkingRanges[0]).toEqual({ from: 0, to: 18 });
});

it.each([
  ['day-start', 1, 'بداية وقت الدوام'],
  ['period-end', 1, 'نهاية فترة الدوام الأولى'],
  ['period-start', 2, 'بداية فترة الدوام الثانية'],
  ['day-end', 2, 'نهاية وقت الدوام'],
] as const)('labels a boundary: %s', (kind, period, text) => {
  expect(boundaryLabelText({ kind, period }, arabicOrdinal)).toBe(text);
});

// The word between head and tail in the full label is left out, since the name takes its place.
it('splits the label of a boundary where a member’s name goes', () => {
  const parts = boundaryLabelParts({ kind: 'period-start', period: 2 }, arabicOrdinal);
  expect(parts).toEqual({ head: 'بداية فترة', tail: 'الثانية' });
});
