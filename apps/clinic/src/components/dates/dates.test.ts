/*
 * Checks the calculations behind the date pickers without rendering anything: month grids, moves
 * by key, range drafts, presets, the geometry of the clock dial and the formatters of a locale.
 * The dates are fixed, so no result depends on the day of the run. Functions with several edge
 * cases are fed from tables, whose rows name the input first and the expected result last.
 */
import { expect, it } from 'vitest';
import { Temporal } from '#/utils/plainDates';
import { dateBeside } from './dateBeside';
import {
  DEFAULT_DATE_RANGE_PRESETS,
  EMPTY_RANGE_DRAFT,
  findMatchingPreset,
  formatPlainDateRange,
  rangeDayPosition,
  tapRangeDay,
} from './dateRange';
import { dateTimePickerFormattersOf } from './dateTimePickerFormatters';
import { airyDialMeasures, chooseHour, hourOnDial, numberAt, positionAt } from './dial';
import { getMonthWeeks } from './monthGrid';

const march = (day: number) => Temporal.PlainDate.from({ year: 2025, month: 3, day });

it('lays a month out in weeks that begin on the chosen day', () => {
  // February 2026 begins on a Sunday and has 28 days.
  expect(getMonthWeeks(2026, 2, 0)).toHaveLength(4);
  // 1 March 2025 is a Saturday, day 6, so a week that begins there needs no blanks before it.
  const [first] = getMonthWeeks(2025, 3, 6);
  expect(first?.map((day) => day?.day)).toEqual([1, 2, 3, 4, 5, 6, 7]);
  // Blanks are null, so filtering them out leaves the 29 days of a leap February.
  expect(getMonthWeeks(2024, 2).flat().filter(Boolean)).toHaveLength(29);
});

it.each([
  ['days', 'ArrowLeft', '2025-04-01'],
  ['days', 'ArrowRight', '2025-03-30'],
  ['days', 'ArrowUp', '2025-03-24'],
  // A Monday, in a week that begins on Saturday.
  ['days', 'Home', '2025-03-29'],
  ['days', 'End', '2025-04-04'],
  ['days', 'PageUp', '2025-02-28'],
  ['days', 'Shift+PageDown', '2026-03-31'],
  ['months', 'ArrowDown', '2025-06-30'],
  ['months', 'Home', '2025-01-31'],
  ['months', 'PageDown', '2026-03-31'],
  ['years', 'End', '2027-03-31'],
  ['years', 'PageUp', '2010-03-31'],
  ['days', 'Enter', undefined],
] as const)('moves in the calendar’s %s with %s to %s', (view, pressed, to) => {
  const press = { key: pressed.replace('Shift+', ''), shiftKey: pressed.startsWith('Shift') };
  // Each row starts from 31 March 2025. Left adds a day because the calendar runs from right to
  // left. Steps by month clamp the day, so three months on is 30 June. For End in the years, 2025
  // % 3 is 0, the first column, so two years are added.
  expect(dateBeside(march(31), press, view, 6)?.toString()).toBe(to);
});

it('takes a range by its two ends, in either order, and begins anew with a third day', () => {
  const first = tapRangeDay(EMPTY_RANGE_DRAFT, march(10));
  expect(first.completed).toBeNull();
  // The hovered 7th lies before the tapped 10th, so the preview begins at the hover and ends at
  // the tap.
  const positions = [7, 8, 10, 11].map((day) => rangeDayPosition(march(day), first.draft, march(7)));
  expect(positions).toEqual(['start', 'inside', 'end', 'none']);

  const second = tapRangeDay(first.draft, march(3));
  expect([second.completed?.start.day, second.completed?.end.day]).toEqual([3, 10]);
  expect(tapRangeDay(second.draft, march(20))).toEqual({ draft: { start: march(20), end: null }, completed: null });
  const single = tapRangeDay(first.draft, march(10)).draft;
  expect(rangeDayPosition(march(10), single)).toBe('single');
});

const range = (start: string, end: string) => ({
  start: Temporal.PlainDate.from(start),
  end: Temporal.PlainDate.from(end),
});

it('writes the year of a range once, or twice where it changes', () => {
  expect(formatPlainDateRange(range('2025-03-03', '2025-03-10'), 'en')).toBe('Mar 3 – Mar 10, 2025');
  expect(formatPlainDateRange(range('2024-12-28', '2025-01-03'), 'en')).toBe('Dec 28, 2024 – Jan 3, 2025');
});

it('recognizes a usual range by its days', () => {
  const today = Temporal.PlainDate.from('2025-03-31');
  // Subtracting a month from 31 March clamps to 28 February, which is then widened to the whole
  // month.
  const lastMonth = findMatchingPreset(range('2025-02-01', '2025-02-28'), today, DEFAULT_DATE_RANGE_PRESETS);
  expect(lastMonth?.label(today)).toBe('الشهر الماضي');
});

// With 12 positions each spans 30 degrees, so 15 degrees is exactly half a step and rounds up to
// 1. At 350 degrees, 11.67 steps round to 12, which wraps to 0.
it.each([
  [12, 14, 0],
  [12, 15, 1],
  [12, 350, 0],
  [60, 3, 1],
])('on a dial of %i positions, a touch at %i degrees is position %i', (segments, degrees, position) => {
  const radians = (degrees * Math.PI) / 180;
  // Screen coordinates grow downwards, hence the minus: 0 degrees lies straight above the centre.
  const [x, y] = [100 + 80 * Math.sin(radians), 100 - 80 * Math.cos(radians)];
  expect(positionAt({ x, y, center: 100, segments }).position).toBe(position);
});

it('takes a tap on a written number for that number, and one beside it for the minute there', () => {
  const dial = { center: 140, segments: 60, interval: 5, radius: 116 };
  // The number 30 stands at (140, 256), about 11.7 from this touch and so within the 18 of half a
  // NUMBER_SIZE. By its angle alone the touch would be minute 31.
  expect(numberAt({ ...dial, x: 130, y: 262 })).toBe(30);
  expect(numberAt({ ...dial, x: 128, y: 22 })).toBe(0);
  // The nearest number is 30 again, but about 25 away, so no number was tapped.
  expect(numberAt({ ...dial, x: 115, y: 255 })).toBeUndefined();
});

it('chooses hours on one ring or two, and keeps the half of the day', () => {
  expect(chooseHour({ position: 5, isInner: true, is24Hour: true, hour: 0 })).toBe(17);
  // The former hour, 15, lies in the afternoon, so position 7 becomes 7 + 12.
  expect(chooseHour({ position: 7, isInner: false, is24Hour: false, hour: 15 })).toBe(19);
  expect(chooseHour({ position: 0, isInner: false, is24Hour: false, hour: 3 })).toBe(0);
  // Midnight and noon share position 0, and only a 24-hour clock tells them apart, by the ring.
  expect([hourOnDial(0, true), hourOnDial(12, true), hourOnDial(12, false)]).toEqual([
    { position: 0, isInner: false },
    { position: 0, isInner: true },
    { position: 0, isInner: false },
  ]);
});

it('fits the dial with air around it into the shorter side of its space', () => {
  // The shorter side gives a radius of (320 - 40) / 2.8 = 100, from which the other measures
  // follow, such as 100 * 0.9 - 35 = 55. The size is the width in both cases.
  const expected = { numbers: 110, innerNumbers: 55, innerBelow: 95, ticks: 88, hand: 80, innerHand: 90 };
  expect(airyDialMeasures(320, 400)).toEqual({ ...expected, size: 320 });
  expect(airyDialMeasures(400, 320)).toEqual({ ...expected, size: 400 });
});

it('knows how a locale writes times, and names its days and months in their order', () => {
  const syria = dateTimePickerFormattersOf('ar-SY');
  // toBe compares identity, so this fails if the formatters are built again.
  expect(dateTimePickerFormattersOf('ar-SY')).toBe(syria);
  expect([syria.is24HourFormat, syria.getPeriodText(false), syria.getPeriodText(true)]).toEqual([false, 'ص', 'م']);
  const wholeDay = dateTimePickerFormattersOf('ar-SY-u-hc-h23');
  expect([wholeDay.is24HourFormat, wholeDay.getPeriodText(true)]).toEqual([true, undefined]);
  const { weekDayNames, months } = dateTimePickerFormattersOf('en');
  expect([weekDayNames[0], weekDayNames[6], months[0]]).toEqual(['Sun', 'Sat', { name: 'Jan', index: 0 }]);
});
