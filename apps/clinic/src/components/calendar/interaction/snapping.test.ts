/*
 * Checks the step of a drag and the rounding to it, mostly at their limits.
 */
import { expect, it } from 'vitest';
import { dragSnapRows, snapRow } from './snapping';

// Two rows of 8 points reach the limit of 16, but two of 7.9 make 15.8 and snap by half hours.
it.each([
  ['rows that are high enough to aim at', 8, 15, 1],
  ['rows that are lower', 7.9, 15, 2],
  ['tiny rows of five minutes', 2.6, 5, 6],
  ['half hours, however low', 3, 30, 1],
  ['rows that do not add up to a half hour', 1, 20, 1],
])('chooses the step of a drag over %s', (_, cellHeight, minutePrecision, step) => {
  expect(dragSnapRows(cellHeight, minutePrecision)).toBe(step);
});

// With a step of 1 the row is returned as it is, even below `minRow`.
it.each([
  [7, 2, undefined, 6],
  [7, 2, 7, 7],
  [-1, 2, undefined, -2],
  [5, 1, 7, 5],
])('snaps row %d, %d at a time and from %s on, to %d', (row, step, minRow, snapped) => {
  expect(snapRow(row, step, minRow)).toBe(snapped);
});
