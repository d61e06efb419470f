/*
 * Checks the arithmetic of the all-day row without rendering: how many chips fit, how many rows a
 * day needs, and how many chips give way to the counting button. Fixed measures keep the sums easy
 * to follow, and the last table uses the geometry derived from real cell widths.
 */
import { expect, it } from 'vitest';
import {
  type AllDayBandGeometry,
  allDayBandCapacity,
  allDayBandGeometry,
  allDayRowsNeeded,
  allDayVisibleCount,
} from './bandCapacity';

/** Has room for three chips, or for two and a button. */
const cell: AllDayBandGeometry = { cellWidth: 104, padding: 4, minChipWidth: 30, chipGap: 4, buttonWidth: 20 };
const narrow = { ...cell, cellWidth: 20 };

// One row of the cell has 100 points of room: (100 + 4) / 34 gives 3 chips, and a button takes 24
// of them, leaving 2. Zero rows count as one.
it.each([
  [cell, 1, 0, 3],
  [cell, 1, 1, 2],
  [cell, 2, 1, 5],
  [cell, 2, 2, 4],
  [cell, 0, 0, 3],
  [narrow, 1, 0, 0],
  [narrow, 3, 1, 2],
])('in %j, %i rows with %i buttons hold %i chips', (geometry, rows, buttons, capacity) => {
  expect(allDayBandCapacity(geometry, rows, buttons)).toBe(capacity);
});

it.each([
  [cell, 0, true, 1],
  [cell, 3, false, 1],
  [cell, 3, true, 2],
  [cell, 5, true, 2],
  [cell, 6, true, 3],
  [cell, 90, true, 3],
])('in %j, %i chips (add button: %s) need %i rows', (geometry, count, hasAddButton, rows) => {
  expect(allDayRowsNeeded(geometry, count, hasAddButton, 3)).toBe(rows);
});

// Seven chips exceed the 5 that fit, and the counting button lowers that to 4, so 3 are counted.
it.each([
  [cell, 5, 2, { visible: 5, overflow: 0 }],
  [cell, 7, 2, { visible: 4, overflow: 3 }],
  [narrow, 2, 1, { visible: 1, overflow: 1 }],
])('in %j, of %i chips in %i rows shows %j', (geometry, count, rows, shown) => {
  expect(allDayVisibleCount(geometry, count, rows, true)).toEqual(shown);
});

it.each([
  ['a wide week', 169.3, true, 1, 3],
  ['a narrow week', 103.2, false, 1, 3],
  ["a phone's week", 43.6, false, 1, 2],
  ["a phone's day", 305, true, 2, 6],
])('in a day of %s, %d wide (add button: %s), one row holds %i chips, and a full day shows %i', (...day) => {
  const [, cellWidth, hasButton, inRow, inAll] = day;
  const geometry = allDayBandGeometry(cellWidth);
  expect(geometry.hasRoomForAddButton).toBe(hasButton);
  expect([inRow, inRow + 1].map((count) => allDayRowsNeeded(geometry, count, hasButton, 3))).toEqual([1, 2]);
  expect(allDayVisibleCount(geometry, 20, 3, hasButton).visible).toBe(inAll);
});
