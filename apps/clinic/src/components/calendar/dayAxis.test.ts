/*
 * Checks how pages of days map to columns and back when closed days are left out and when the
 * clocks change. Most tests build an axis through `openDays`, which fills in a default week, and
 * then compare its dates as local text. The time zone is stubbed before each test and restored
 * after it, since the axis works in local time; some tests stub another zone over it. Turning
 * pages, converting ranges and choosing a window are each checked as round trips or against fixed
 * dates in March and April 2027.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { differenceInCalendarDays, format } from 'date-fns';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import {
  contiguousDayAxis,
  type DayAxis,
  type DayAxisMode,
  dayAxisModeForColumns,
  dayTimeToDate,
  openDaysAxis,
  resolveSpanDates,
  snapForwardToOpenDay,
  spanForDateRange,
  visibleColumnsWindow,
} from './dayAxis';

/**
 * Bit 5, counted from the right, is Friday and is 0 here.
 */
const CLOSED_ON_FRIDAYS = 0b1011111;
const SUNDAY_TO_THURSDAY = 0b0011111;
const SATURDAY = 6;

/**
 * The time is added because JavaScript reads a bare date as midnight in UTC, which can be another
 * local day.
 */
const at = (text: string) => new Date(`${text}${text.includes('T') ? '' : 'T00:00'}`);
const day = (date: Date) => format(date, 'yyyy-MM-dd');
const time = (date: Date) => format(date, "yyyy-MM-dd'T'HH:mm");

/**
 * The default is the week from Saturday 6 to Friday 12 March 2027, whose Friday has no column. It
 * throws where the axis is null, so callers needn't check.
 */
const openDays = (options: Partial<Parameters<typeof openDaysAxis>[0]>): DayAxis => {
  const axis = openDaysAxis({
    originDate: at('2027-03-10'),
    numColumns: 7,
    openMask: CLOSED_ON_FRIDAYS,
    mode: 'weeks',
    weekStartsOn: SATURDAY,
    ...options,
  });
  if (!axis) throw new Error('No day is open');
  return axis;
};

beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Damascus');
});
afterEach(() => {
  vi.unstubAllEnvs();
});

// Hours mean what the clock shows, not the time elapsed. On 30 April Cairo's day begins at 01:00,
// so adding 10 hours would give 11:00, or 08:00 UTC; the expected 07:00 UTC is 10:00 there. 24
// hours must reach the next midnight, whatever the day's length.
it.each([
  // Summer time begins: the clock skips an hour in the night, or at midnight itself.
  ['Asia/Hebron', '2027-03-27', 10, '2027-03-27T07:00:00.000Z', 23],
  ['Africa/Cairo', '2027-04-30', 10, '2027-04-30T07:00:00.000Z', 23],
  ['Asia/Beirut', '2027-03-28', 24, '2027-03-28T21:00:00.000Z', 23],
  // Summer time ends: an hour comes twice.
  ['Africa/Cairo', '2027-10-28', 10, '2027-10-28T07:00:00.000Z', 25],
  ['Asia/Beirut', '2027-10-30', 24, '2027-10-30T22:00:00.000Z', 25],
  ['Asia/Hebron', '2027-10-30', 10, '2027-10-30T08:00:00.000Z', 25],
])('in %s, on %s, the line of %i hours is %s', (zone, date, hours, moment, length) => {
  vi.stubEnv('TZ', zone);
  const axis = contiguousDayAxis(at(`${date}T12:00`), 3);
  expect(dayTimeToDate(axis, { day: 0, hours, minutes: 0 }).toISOString()).toBe(moment);
  expect((axis.dateForColumn(1).getTime() - axis.rangeStart.getTime()) / HOUR_MS).toBe(length);
  expect(axis.dates.map(axis.columnForDate)).toEqual([0, 1, 2]);
});

it('maps the days of a page that hides none, and those beside it', () => {
  const axis = contiguousDayAxis(at('2027-04-28T17:00'), 3);
  expect([axis.rangeStart, axis.rangeEnd, axis.previousOrigin(), axis.nextOrigin()].map(day)).toEqual([
    '2027-04-28',
    '2027-04-30',
    '2027-04-25',
    '2027-05-01',
  ]);
  // A missing column is null when asked by offset, but -1 when asked by date.
  expect([-1, 0, 2, 3].map(axis.columnForDayOffset)).toEqual([null, 0, 2, null]);
  expect(['2027-04-27', '2027-04-30T23:59', '2027-05-01'].map((date) => axis.columnForDate(at(date)))).toEqual([
    -1, 2, -1,
  ]);
  expect(day(axis.dateForColumn(-2))).toBe('2027-04-26');
});

// The two dates are the covered range, which includes hidden days; the last text lists the days
// with columns. A single day on Thursday 11 March also covers the closed 12, so that the next page
// can begin on the 13.
it.each<[string, Partial<Parameters<typeof openDaysAxis>[0]>, string, string, string]>([
  ['hidden at its end', {}, '2027-03-06', '2027-03-12', '6 7 8 9 10 11'],
  ['hidden in its middle', { weekStartsOn: 1 }, '2027-03-08', '2027-03-14', '8 9 10 11 13 14'],
  ['hidden at its beginning', { weekStartsOn: 5 }, '2027-03-05', '2027-03-11', '6 7 8 9 10 11'],
  ['two weeks', { numColumns: 14 }, '2027-03-06', '2027-03-19', '6 7 8 9 10 11 13 14 15 16 17 18'],
  ['a day', { mode: 'sliding', numColumns: 1 }, '2027-03-10', '2027-03-10', '10'],
  [
    'the day before a closed one',
    { mode: 'sliding', numColumns: 1, originDate: at('2027-03-11') },
    '2027-03-11',
    '2027-03-12',
    '11',
  ],
  [
    'a closed day',
    { mode: 'sliding', numColumns: 3, originDate: at('2027-03-12T09:00') },
    '2027-03-13',
    '2027-03-15',
    '13 14 15',
  ],
])('gives columns to open days only: %s', (_, options, first, last, columns) => {
  const axis = openDays(options);
  expect([axis.rangeStart, axis.rangeEnd].map(day)).toEqual([first, last]);
  expect(axis.dates.map((date) => format(date, 'd')).join(' ')).toBe(columns);
  expect(axis.numColumns).toBe(axis.dates.length);
  // A range of n days spans n - 1 differences, so a difference that reaches the number of columns
  // means a hidden day: 6 to 12 March differ by 6 and have 6 columns.
  expect(axis.hidesDays).toBe(differenceInCalendarDays(axis.rangeEnd, axis.rangeStart) >= axis.numColumns);
  expect(axis.dates.map(axis.columnForDate)).toEqual(axis.dates.map((_date, column) => column));
});

it('returns no axis where all days are closed', () => {
  expect(
    openDaysAxis({ originDate: new Date(), numColumns: 7, openMask: 0, mode: 'weeks', weekStartsOn: 0 }),
  ).toBeNull();
  // With no open day the date itself comes back, since a search for the next one would never end.
  expect(day(snapForwardToOpenDay(at('2027-03-12'), 0))).toBe('2027-03-12');
});

/**
 * Each mask and count is tried twice: as calendar days, and as open days converted by
 * `visibleColumnsWindow`.
 */
const windows = [CLOSED_ON_FRIDAYS, SUNDAY_TO_THURSDAY, 0b1, 127].flatMap((openMask) =>
  [1, 2, 3, 5, 6, 7, 14].flatMap((numColumns) => [
    { openMask, numColumns, mode: dayAxisModeForColumns(numColumns) },
    { openMask, ...visibleColumnsWindow(numColumns, openMask) },
  ]),
);
it.each(windows)('turns pages without a gap, and back to the same: $numColumns, $mode, $openMask', (window) => {
  // Longer windows turn past 30 April, when Cairo's clocks skip midnight. A page's dates must not
  // keep that day's 01:00 start.
  vi.stubEnv('TZ', 'Africa/Cairo');
  for (const weekStartsOn of [0, 1, 6] as Weekday[]) {
    let axis = openDays({ ...window, weekStartsOn, originDate: at('2027-04-21') });
    for (let page = 0; page < 4; page++) {
      const next = openDays({ ...window, weekStartsOn, originDate: axis.nextOrigin() });
      expect(differenceInCalendarDays(next.rangeStart, axis.rangeEnd)).toBe(1);
      const back = openDays({ ...window, weekStartsOn, originDate: next.previousOrigin() });
      expect([back.rangeStart, back.rangeEnd]).toEqual([axis.rangeStart, axis.rangeEnd]);
      // A block that is dropped beyond the page's edge lands on the first day of the next page.
      expect(axis.dateForColumn(axis.numColumns)).toEqual(next.dates[0]);
      expect(next.dateForColumn(-1)).toEqual(axis.dates.at(-1));
      axis = next;
    }
  }
});

// Six open days a week make 12 columns two whole weeks, hence 14 calendar days. Seven columns are
// no whole number of such weeks, so they slide and the count stays one of open days.
it.each<[number, number, DayAxisMode, number]>([
  [6, CLOSED_ON_FRIDAYS, 'weeks', 7],
  [12, CLOSED_ON_FRIDAYS, 'weeks', 14],
  [5, CLOSED_ON_FRIDAYS, 'sliding', 5],
  [7, CLOSED_ON_FRIDAYS, 'sliding', 7],
  [5, SUNDAY_TO_THURSDAY, 'weeks', 7],
])('shows %i open days of the mask %i by "%s" with %i days', (columns, openMask, mode, numColumns) => {
  const window = visibleColumnsWindow(columns, openMask);
  expect(window).toEqual({ mode, numColumns });
  expect(openDays({ ...window, openMask }).numColumns).toBe(columns);
});

// Friday 12 March has no column, so a range from its 14:00 is anchored to the 13th, column 6, at
// 14 - 24 = -10 hours. Likewise 3 March at 09:15 is 3 days before column 0: 9 - 72 = -63.
it.each([
  ['within a day', '2027-03-11T09:00', '2027-03-11T10:30', { day: 5, hours: 9, minutes: 0 }],
  ['over a hidden day', '2027-03-11T09:00', '2027-03-13T17:00', { day: 5, hours: 9, minutes: 0 }],
  ['from a hidden day on', '2027-03-12T14:00', '2027-03-13T12:00', { day: 6, hours: -10, minutes: 0 }],
  ['from before the page on', '2027-03-03T09:15', '2027-03-07T17:00', { day: 0, hours: -63, minutes: 15 }],
])('converts a range into a span and back: %s', (_, start, end, anchor) => {
  const axis = openDays({ numColumns: 14 });
  const span = spanForDateRange(axis, at(start), at(end));
  expect(span?.start).toEqual(anchor);
  // The way back counts the end in calendar days from the start, not in columns; otherwise a
  // hidden day between them would be lost.
  const dates = span && resolveSpanDates(axis, span);
  expect([dates?.startDate, dates?.endDate].map((date) => date && time(date))).toEqual([start, end]);
});

// The second range ends at midnight as the open 13th begins. It still gives null, so a day that is
// merely touched at 00:00 doesn't count as reached.
it.each([
  ['2027-03-12T09:00', '2027-03-12T10:00'],
  ['2027-03-12T22:00', '2027-03-13T00:00'],
])('returns no span for a range on hidden days only, from %s to %s', (start, end) => {
  expect(spanForDateRange(openDays({ numColumns: 14 }), at(start), at(end))).toBeNull();
});
