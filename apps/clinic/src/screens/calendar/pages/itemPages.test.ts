/*
 * Checks how rows become a calendar page, what is counted as hidden there, and at which time the
 * page opens, all without rendering. Rows are built from local dates and placed on an axis by a
 * page builder; the resulting spans and gaps then go to the marker, summary and scroll functions.
 * The usual page is the week from Saturday 6 to Friday 12 March 2027, so column 0 is Saturday
 * while no day is hidden. A builder remembers pages between calls, so the tests on reuse and on
 * moved items keep one for several calls.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createAxisAt } from '#/components/calendar/createAxisAt';
import type { CalendarItemRow } from '../items/calendarItemRow';
import type { MovedTo } from '../moving/movedItems';
import { NO_SCHEDULE } from '../workHours/workSchedule';
import { createItemPages } from './createItemPages';
import { EMPTY_HIDDEN_DAY_COUNTS } from './hiddenCounts';
import { hiddenItemsOf } from './hiddenItems';
import { computeInitialScrollTime, workingHoursOf } from './shownHours';
import { offDayMarkersOf, offHoursMarkersOf } from './timeMarkers';

// The dates below have no offset and are read in local time, so the zone is fixed to make days and
// hours the same on every machine.
beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Damascus');
});
afterEach(() => {
  vi.unstubAllEnvs();
});

/**
 * Bits 0 to 4 are set; Friday (bit 5) and Saturday (bit 6) are off.
 */
const SUNDAY_TO_THURSDAY = 0b0011111;
/** Weeks from Saturday on. 6 March 2027 is a Saturday. */
const axesOf = (openMask: number | null) => createAxisAt({ numColumns: 7, openMask, weekStartsOn: 6 });
/**
 * The time is always part of the string, because JavaScript reads a date alone as UTC and not as
 * local time.
 */
const march = (day: number, time = '00:00') => new Date(`2027-03-${String(day).padStart(2, '0')}T${time}`);

const row = (item_id: string, start: Date, end: Date, values: Partial<CalendarItemRow> = {}) =>
  ({
    item_type: 'appointment',
    item_id,
    starts_at: start.toISOString(),
    ends_at: end.toISOString(),
    ...values,
  }) as CalendarItemRow;
const blocked = { item_type: 'member-blocked' };
const itemsOf = (rows: CalendarItemRow[], moved: Record<string, MovedTo> = {}, movedRows: CalendarItemRow[] = []) => ({
  rows,
  moved,
  movedRows,
  deviceSpansFrom: () => [],
});

/**
 * Joins with a plain Arabic comma, so the expected texts don't depend on a locale's word for
 * "and".
 */
const format = { formatNumber: String, listFormatter: { format: (texts: Iterable<string>) => [...texts].join('، ') } };

// The columns are Sunday to Thursday, 0 to 4, so Saturday is the gap before column 0 and Friday
// the one before column 5. "weekend" starts on Thursday and stays visible, but also counts once
// for Friday. "until saturday" ends at the midnight when Saturday begins and isn't counted. Each
// gap is at an edge of the grid and gets only the button on its inner side.
it('counts the items on hidden days, once for each gap, and labels the buttons that show these days', () => {
  const axis = axesOf(SUNDAY_TO_THURSDAY)(march(6));
  const placed = createItemPages()(
    axis,
    itemsOf([
      row('saturday', march(6, '09:00'), march(6, '10:00')),
      row('weekend', march(11, '20:00'), march(14, '08:00'), blocked),
      row('monday', march(8, '09:00'), march(8, '10:00')),
      row('friday', march(12, '09:00'), march(12, '10:00')),
      row('also friday', march(12, '09:00'), march(12, '10:00')),
      row('until saturday', march(5, '23:00'), march(6, '00:00')),
    ]),
  );
  expect(placed?.page.spans.map(({ id, start }) => `${id} ${start.day}`)).toEqual(['weekend 4', 'monday 1']);
  expect(placed?.onHiddenDays).toMatchObject({ appointment: 3, blocked: 1 });
  const markers = offDayMarkersOf(axis, placed?.gaps ?? [], SUNDAY_TO_THURSDAY, format);
  expect(markers.map(({ testID, label, atColumn }) => `${testID} ${atColumn} ${label}`)).toEqual([
    'calendar-hidden-days-expand-0-end 0 إظهار أيام العطلة (موعد واحد)',
    'calendar-hidden-days-expand-5-start 5 إظهار أيام العطلة (موعدان، فترة واحدة بلا مواعيد)',
  ]);
});

// Only bit 3, Wednesday, is off. Saturday to Tuesday fill columns 0 to 3, so the gap lies before
// column 4, with columns on both sides.
it('puts buttons on both sides of a gap, without a number if it has no items', () => {
  const axis = axesOf(0b1110111)(march(6));
  const placed = createItemPages()(axis, itemsOf([]));
  expect(offDayMarkersOf(axis, placed?.gaps ?? [], null, format)).toMatchObject([
    { key: 'expand-4-start', label: 'إظهار أيام العطلة', highlightColumns: [4] },
    { key: 'expand-4-end', half: 'end' },
  ]);
});

// Saturday is the run from 0 to 1, Friday the run from 6 to 7, where 7 is the end of the grid. The
// first edge of a run gets the "end" half and the second the "start" half, so both buttons lie
// inside the run.
it('puts buttons that hide non-working days at the edges of each run of them', () => {
  const markers = offDayMarkersOf(axesOf(null)(march(6)), [], SUNDAY_TO_THURSDAY, format);
  expect(markers.map(({ key, half, highlightColumns }) => `${key} ${half} ${highlightColumns}`)).toEqual([
    'fold-0 end 0,1,6,7',
    'fold-1 start 0,1,6,7',
    'fold-6 end 0,1,6,7',
    'fold-7 start 0,1,6,7',
  ]);
});

it('reuses unchanged pages and spans as the same objects', () => {
  const pageOf = createItemPages();
  const axis = axesOf(null)(march(6));
  const read = (hours: string) => [
    row('new', march(7, hours), march(7, '12:00')),
    row('same', march(8, '09:00'), march(8, '10:00')),
  ];
  // `read` makes new row objects each time, so the same page can only come back if rows are
  // compared by their content.
  const first = pageOf(axis, itemsOf(read('09:00')));
  expect(pageOf(axis, itemsOf(read('09:00')))?.page).toBe(first?.page);
  // Null stands for rows that haven't loaded; the page known for this axis is returned meanwhile.
  expect(pageOf(axis, null)).toMatchObject({ page: first?.page });
  const changed = pageOf(axis, itemsOf(read('10:00')))?.page;
  expect(changed).not.toBe(first?.page);
  expect(changed?.spans[1]).toBe(first?.page.spans[1]);
});

// The item moves from Friday 12 to Saturday 13 March, the first day of the next page. Its old page
// leaves it out although its row is still there, and the new page, which has no row of its own,
// takes it from `movedRows`.
it('shows an item where it was dropped, also on another page', () => {
  const pageOf = createItemPages();
  const axisAt = axesOf(null);
  const visit = row('visit', march(12, '09:00'), march(12, '10:00'));
  const moved = { visit: { startDate: march(13, '11:00'), endDate: march(13, '12:00') } };
  expect(pageOf(axisAt(march(6)), itemsOf([visit], moved, [visit]))?.page.spans).toEqual([]);
  const [dropped] = pageOf(axisAt(march(13)), itemsOf([], moved, [visit]))?.page.spans ?? [];
  expect(dropped).toMatchObject({ id: 'visit', start: { day: 0, hours: 11 } });
});

const spansOn = (...rows: CalendarItemRow[]) =>
  createItemPages()(axesOf(null)(march(6)), itemsOf(rows))?.page.spans ?? [];
const wholeDay = { ...blocked, is_all_day: 1, start_date: '2027-03-08', end_date: '2027-03-09' };

// With 480 to 1200 shown, "early" starts at 450 and counts above. "due" has no length and ends at
// 1200, not after it, so it counts below only because its start is compared too. "in between" fits
// exactly and counts nowhere, "overnight" counts on both sides, and the all-day item is skipped.
it('counts the hidden items before and after the shown hours', () => {
  const spans = spansOn(
    row('early', march(7, '07:30'), march(7, '09:00')),
    row('late', march(7, '20:00'), march(7, '20:30')),
    row('due', march(7, '20:00'), march(7, '20:00'), { item_type: 'task' }),
    row('in between', march(7, '08:00'), march(7, '20:00')),
    row('overnight', march(7, '19:00'), march(8, '09:00'), blocked),
    row('all day', march(8), march(9), wholeDay),
  );
  // Keeps only the summary after the opening bracket, which is why the expected texts end with a
  // closing one.
  const labels = (startMinute: number, endMinute: number) =>
    offHoursMarkersOf(spans, { startMinute, endMinute }, format).map(
      ({ edge, label }) => `${edge} ${label.split('(')[1]}`,
    );
  expect(labels(480, 1200)).toEqual([
    'top موعد واحد، فترة واحدة بلا مواعيد)',
    'bottom موعد واحد، مهمة واحدة، فترة واحدة بلا مواعيد)',
  ]);
  const told = { beforeWork: 'موعد واحد، فترة واحدة بلا مواعيد', onOffDays: 'مهمتان' };
  const onHiddenDays = { ...EMPTY_HIDDEN_DAY_COUNTS, task: 2 };
  expect(hiddenItemsOf(spans, { startMinute: 480, endMinute: 1200 }, onHiddenDays, format)).toMatchObject(told);
  // A range that ends at 1440 hides nothing below, so only the button at the top is left.
  expect(labels(480, 1440)).toHaveLength(1);
  expect(offHoursMarkersOf(spans, undefined, format)).toEqual([]);
});

/**
 * Weekdays 0 to 4 are open, Sunday to Thursday; the other two have no periods.
 */
const open = (start: number, end: number) => ({
  hasSchedule: true,
  byDay: [0, 1, 2, 3, 4, 5, 6].map((weekday) => (weekday < 5 ? [{ start, end }] : [])),
});

/** From the evening until two at night. */
const NIGHTS = {
  hasSchedule: true,
  byDay: Array.from({ length: 7 }, () => [
    { start: 0, end: 120 },
    { start: 1230, end: 1440 },
  ]),
};
// Rows are given as functions because this table is built before `beforeEach` sets the time zone.
// In the last case the period from 0 to 120 belongs to the night before, so work begins at 1230,
// which is 20:30, and the item at 00:30 is ignored.
it.each([
  ['07:30 without working hours', NO_SCHEDULE, () => [], [7, 30]],
  ['the beginning of work', open(600, 1200), () => [], [10, 0]],
  [
    'an appointment that begins before that',
    open(600, 1200),
    () => [row('visit', march(7, '08:15'), march(7, '09:00'))],
    [8, 15],
  ],
  [
    'the beginning of work, whatever lasts all day or began before the page',
    open(600, 1200),
    () => [row('off', march(8), march(9), wholeDay), row('leave', march(1, '06:00'), march(9, '12:00'), blocked)],
    [10, 0],
  ],
  [
    'the evening of a clinic that works past midnight, whoever comes in the night',
    NIGHTS,
    () => [row('night', march(7, '00:30'), march(7, '01:00')), row('evening', march(7, '21:00'), march(7, '22:00'))],
    [20, 30],
  ],
])('opens at %s', (_, schedule, rows, expected) => {
  const axis = axesOf(null)(march(6));
  const items = spansOn(...rows());
  expect(computeInitialScrollTime({ ready: true, schedule, axis, items })).toEqual(expected);
  expect(computeInitialScrollTime({ ready: false, schedule, axis, items })).toBeNull();
});

// 00:40 is minute 40, before the night ends at 120, so the period that starts at 0 counts as the
// beginning. 02:00 is minute 120 itself, when the night is already over.
it.each([
  ['while it works', '00:40', [0, 0]],
  ['once it has closed', '02:00', [20, 30]],
])('opens the night of a clinic that works past midnight %s', (_, clock, expected) => {
  const axis = axesOf(null)(march(6));
  const now = new Date(march(7, clock));
  expect(computeInitialScrollTime({ ready: true, schedule: NIGHTS, axis, items: [], now })).toEqual(expected);
});

// Sunday keeps only its period from 0 to 120, so no work begins that day and the default of 450
// applies. Night items are then not filtered out, and the one at minute 30 is earlier.
it('opens a day on which only the evening before goes on at its first item', () => {
  const schedule = {
    hasSchedule: true,
    byDay: NIGHTS.byDay.map((periods, weekday) => periods.slice(0, weekday ? 2 : 1)),
  };
  const axis = createAxisAt({ numColumns: 1, openMask: null, weekStartsOn: 6 })(march(7));
  const items = spansOn(row('night', march(7, '00:30'), march(7, '01:00')));
  // `spansOn` places items on the week, where Sunday is column 1. The axis here has only column 0,
  // and an item outside its columns would be ignored.
  const onSunday = items.map((item) => ({ ...item, start: { ...item.start, day: 0 } }));
  expect(computeInitialScrollTime({ ready: true, schedule, axis, items: onSunday })).toEqual([0, 30]);
});

// 570 is rounded down to 540 and 1210 up to 1260. The nights reach from 0 to 1440 when taken
// together, so nothing is hidden despite the break during the day.
it('shows whole hours from the beginning of work to its end, and all of them where people work past midnight', () => {
  expect(workingHoursOf(open(570, 1210))).toEqual({ startMinute: 540, endMinute: 1260 });
  expect([NO_SCHEDULE, open(0, 1440), NIGHTS].map(workingHoursOf)).toEqual([undefined, undefined, undefined]);
});
