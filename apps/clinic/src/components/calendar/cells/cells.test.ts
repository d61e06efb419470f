/*
 * Checks the pure functions that decide what the time grid shows at a given height of an hour: its
 * lines, its hour labels, the label of the current time and the height of the all-day row. The
 * tables pair a grid with its expected outcome, mostly just beside a threshold, so a changed
 * constant in those functions shows up here.
 */
import { expect, it } from 'vitest';
import { allDayBandHeight, allDayBandRowsFromCounts } from './gridLook';
import { hourLabels, shiftOfNow } from './hourLabels';
import { ruleStyleForRow } from './ruleStyleForRow';

const rulesOf = (hourHeight: number, rowCount = 96) =>
  Array.from({ length: rowCount }, (_, row) => ruleStyleForRow(row, rowCount, hourHeight));

// With 96 rows an hour has 4, so rows 4 to 92 give 23 solid lines and row 0 none. Heights of 31
// and 11 lie one point below the limits for half hours and for every hour. 100 rows don't divide
// by 24.
it.each([
  ['every hour and half hour', 96, 100, 23, 24],
  ['every hour where half hours have no room', 96, 31, 23, 0],
  ['every second hour of a tiny grid', 96, 11, 11, 0],
  ['every hour of rows of half an hour', 48, 100, 23, 0],
  ['no hour where hours begin within a row', 100, 100, 0, 0],
])('draws lines at %s', (_, rowCount, hourHeight, solid, dashed) => {
  const rules = rulesOf(hourHeight, rowCount);
  expect(rules.filter((rule) => rule === 'solid')).toHaveLength(solid);
  expect(rules.filter((rule) => rule === 'dashed')).toHaveLength(dashed);
});

const wholeDay = { numRows: 96, firstVisibleRow: 0, lastVisibleRow: 96 };

// In the shortened day, rows 28 and 80 are 7 and 20 o'clock. At 15 points an hour, 8 is 15 points
// from 7 and 18 is 30 from 20, both under the 34 that an edge needs.
it.each([
  ['every hour of a day but its midnight', {}, 100, '1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 22 23'],
  ['every third hour of a tiny one', {}, 9, '3 6 9 12 15 18 21'],
  ['the edges of a shortened day', { firstVisibleRow: 28, lastVisibleRow: 80 }, 15, '7top 10 12 14 16 20bottom'],
  ['no edge within an hour', { firstVisibleRow: 30, lastVisibleRow: 46 }, 100, '8 9 10 11'],
])('labels %s', (_, rows, hourHeight, written) => {
  const labels = hourLabels({ ...wholeDay, ...rows }, hourHeight);
  expect(labels.map(({ hour, edge = '' }) => hour + edge).join(' ')).toBe(written);
});

const shortened = { ...wholeDay, firstVisibleRow: 28, lastVisibleRow: 80 };

// At 11:10 the line of 11 is 16.7 points away, under the limit of 20; at 11:13 it is 21.7. At 7:15
// the shown day begins 5 points above, so the label moves down by 10 - 5 = 5.
it.each([
  ['an hour that it touches', wholeDay, 100, 11 * 60 + 10, 0, '11'],
  ['none that it leaves room', wholeDay, 100, 11 * 60 + 13, 0, ''],
  ['both around it in a small grid', wholeDay, 30, 11 * 60 + 30, 0, '11 12'],
  ['the first hour, below whose line it stands whole', shortened, 20, 7 * 60 + 15, 5, '7'],
  ['the last hour, above whose line it stands whole', shortened, 60, 20 * 60, -10, '20'],
  ['none where its hour is not shown', shortened, 60, 6 * 60 + 59, undefined, ''],
])('lets the label of "now" hide %s', (_, rows, hourHeight, now, shift, hidden) => {
  // Called without a time, this gives the full list, so the hidden hours are the difference
  // between two calls.
  const hoursWith = (...given: [now?: number]) => hourLabels(rows, hourHeight, ...given).map(({ hour }) => hour);
  const left = hoursWith(now);
  expect(shiftOfNow(rows, hourHeight, now)).toBe(shift);
  expect(
    hoursWith()
      .filter((hour) => !left.includes(hour))
      .join(' '),
  ).toBe(hidden);
});

it('makes the all-day row high enough for up to three chips', () => {
  // Two chips take 4 + 2 × 30 + 4 = 68 points. No chips still take one row, and 7 are capped at 3.
  expect([0, 1, 2, 3, 7].map(allDayBandHeight)).toEqual([34, 34, 68, 102, 102]);
  expect(allDayBandRowsFromCounts(new Map())).toBe(1);
  expect(
    allDayBandRowsFromCounts(
      new Map([
        [0, 2],
        [3, 9],
      ]),
    ),
  ).toBe(3);
});
