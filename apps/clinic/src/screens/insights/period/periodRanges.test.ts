/*
 * Checks the arithmetic of periods with fixed days: building them, stepping between them,
 * recognising them, disabling choices and converting them to instants. Most cases share one
 * current day and the limits derived from it, so changing either means working out the expected
 * days again.
 */
import { afterEach, expect, it } from 'vitest';
import { type PlainDate, Temporal } from '#/utils/plainDates';
import { PERIOD_OPTIONS, periodButtonState, periodLimitsOf } from './periodChoices';
import {
  createRangeForPeriod,
  detectPeriodFromRange,
  getNextPeriod,
  getPreviousPeriod,
  type PeriodRange,
  type PeriodType,
  rangeToDateRange,
} from './periodRanges';

const day = (text: string) => Temporal.PlainDate.from(text);
/**
 * Reads "first/last" as a range and takes the days as they are, without aligning them to the type.
 */
const range = (type: PeriodType, count: number, days: string): PeriodRange => {
  const [start = '', end = ''] = days.split('/');
  return { type, count, start: day(start), end: day(end) };
};
/**
 * The reverse of the notation above; null stays null, which stands for a forbidden step.
 */
const daysOf = (period: PeriodRange | null) => period && `${period.start}/${period.end}`;

/** A Wednesday. */
const today = day('2025-05-14');
/**
 * The limits are rounded to whole units: for months they run from 1 February 2024 to 31 May 2025,
 * for years from 1 January 2024 to 31 December 2025.
 */
const limits = periodLimitsOf(today, day('2024-02-10'));

// Weeks run from Saturday to Friday, so the Wednesday 14 May lies in the week of 10 to 16 May.
it.each<[Exclude<PeriodType, 'all'>, number, string]>([
  ['day', 1, '2025-05-14/2025-05-14'],
  ['week', 1, '2025-05-10/2025-05-16'],
  ['week', 2, '2025-05-03/2025-05-16'],
  ['month', 1, '2025-05-01/2025-05-31'],
  ['month', 3, '2025-03-01/2025-05-31'],
  ['month', 6, '2024-12-01/2025-05-31'],
  ['year', 1, '2025-01-01/2025-12-31'],
  ['year', 2, '2024-01-01/2025-12-31'],
])('ends a period with the current %s (%i of them)', (type, count, days) => {
  expect(daysOf(createRangeForPeriod(type, count, limits[type].maxEnd, limits[type]))).toBe(days);
});

// Null marks a step beyond the limits: before February 2024 there is no month, and after May 2025
// none either. A step moves by the whole length of the period, so 9 to 11 May leads to 12 to 14
// May. Ends are aligned again after the step, as with February's 28 days.
it.each<[PeriodRange, previous: string | null, next: string | null]>([
  [range('month', 1, '2025-05-01/2025-05-31'), '2025-04-01/2025-04-30', null],
  [range('month', 1, '2025-01-01/2025-01-31'), '2024-12-01/2024-12-31', '2025-02-01/2025-02-28'],
  [range('month', 1, '2024-02-01/2024-02-29'), null, '2024-03-01/2024-03-31'],
  [range('month', 3, '2025-03-01/2025-05-31'), '2024-12-01/2025-02-28', null],
  [range('year', 1, '2024-01-01/2024-12-31'), null, '2025-01-01/2025-12-31'],
  [range('week', 2, '2025-04-19/2025-05-02'), '2025-04-05/2025-04-18', '2025-05-03/2025-05-16'],
  [range('day', 3, '2025-05-09/2025-05-11'), '2025-05-06/2025-05-08', '2025-05-12/2025-05-14'],
])('steps from %o back to %s and on to %s', (period, previous, next) => {
  // The cast only satisfies the index type; the table has no "all" row, which would find no
  // limits.
  const [back, on] = [getPreviousPeriod, getNextPeriod].map((step) => step(period, limits[period.type as 'day']));
  expect([daysOf(back ?? null), daysOf(on ?? null)]).toEqual([previous, next]);
});

it('steps from all time to all time', () => {
  const all = createRangeForPeriod('all', 1);
  expect([getPreviousPeriod(all), getNextPeriod(all)]).toEqual([all, all]);
  expect(rangeToDateRange(all)).toEqual({ start: null, end: null });
});

it('recognises each choice by its days, also after steps back', () => {
  // Sixty months back from today include the leap year 2024, so February occurs with 28 and with
  // 29 days.
  const months = Array.from({ length: 60 }, (_, index) => today.subtract({ months: index }));
  for (const { type, count } of PERIOD_OPTIONS)
    for (const anchor of months) {
      // No limits are passed, so the range begins with the anchor's unit and is never cut.
      const { start, end } = createRangeForPeriod(type, count, anchor);
      // The anchor stands on both sides so that a failure tells which day it was.
      expect([anchor.toString(), detectPeriodFromRange(start, end)]).toEqual([anchor.toString(), { type, count }]);
    }
});

// A choice stays enabled if the span between the limits reaches its shortest possible length. With
// data since 14 May only the current week, 10 to 16 May, is covered: enough for one week, not for
// two.
it.each<[earliest: PlainDate | null, disabled: string[]]>([
  [null, []],
  [day('2025-05-14'), ['week 2', 'month 3', 'month 6', 'year 2']],
  [day('2025-04-10'), ['month 3', 'month 6', 'year 2']],
  [day('2024-06-01'), []],
  // A mistyped year: dates in the future count as today.
  [day('2052-05-14'), ['week 2', 'month 3', 'month 6', 'year 2']],
])('with data since %s, disables the periods %j', (earliest, disabled) => {
  const limitsNow = periodLimitsOf(today, earliest);
  const refused = PERIOD_OPTIONS.filter(
    ({ type, count }) =>
      periodButtonState({ type, count, periodLimits: type === 'all' ? undefined : limitsNow[type] }).kind ===
      'data_disabled',
  );
  expect(refused.map(({ type, count }) => `${type} ${count}`)).toEqual(disabled);
});

const { TZ } = process.env;
afterEach(() => {
  process.env.TZ = TZ;
});

// The end is the last millisecond of 31 May in local time. Damascus is three hours ahead of UTC,
// so its 1 May begins at 21:00 on 30 April; Berlin in summer is two hours ahead.
it.each([
  ['Asia/Damascus', '2026-04-30T21:00:00.000Z', '2026-05-31T20:59:59.999Z'],
  ['Europe/Berlin', '2026-04-30T22:00:00.000Z', '2026-05-31T21:59:59.999Z'],
])('covers the whole of May in %s', (zone, start, end) => {
  // Set before the conversion, which reads the local time zone.
  process.env.TZ = zone;
  const instants = rangeToDateRange(range('month', 1, '2026-05-01/2026-05-31'));
  expect(instants).toEqual({ start: new Date(start), end: new Date(end) });
});
