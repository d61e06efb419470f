/*
 * Checks the pure functions behind the selection: ranges between ids, steps by arrow keys, and
 * boxes that overlap cells.
 */
import { expect, it } from 'vitest';
import { boxFromPoints, collectHits } from './marquee';
import { type ArrowKey, nextIndex } from './nextIndex';
import { rangeBetween } from './rangeBetween';

// A missing start leaves the target alone; a missing target selects nothing.
it.each([
  ['b', 'd', 'bcd'],
  ['d', 'b', 'bcd'],
  ['c', 'c', 'c'],
  ['gone', 'c', 'c'],
  ['b', 'gone', ''],
])('selects a range from %s to %s', (from, to, expected) => {
  expect(rangeBetween([...'abcde'], from, to).join('')).toBe(expected);
});

it.each<[number, ArrowKey, boolean, number]>([
  [5, 'ArrowDown', true, 9],
  // The last row is shorter: it has no cell below this one.
  [6, 'ArrowDown', true, 6],
  [3, 'ArrowUp', true, 3],
  [0, 'ArrowLeft', true, 1],
  [0, 'ArrowRight', true, 0],
  [9, 'ArrowLeft', true, 9],
  [0, 'ArrowRight', false, 1],
])('moves from place %i by %s (right to left: %s) to %i', (from, key, isRtl, to) => {
  // Ten cells in rows of four: 5 + 4 = 9 exists, while 6 + 4 = 10 is outside.
  expect(nextIndex(from, key, 4, 10, isRtl)).toBe(to);
});

it('hits cells that a box overlaps, in whatever direction it was drawn, but none that it only touches', () => {
  const cells = [0, 10, 20].map((left) => ({ id: `${left}`, rect: { left, top: 0, right: left + 10, bottom: 10 } }));
  // The left edge at 10 only touches the first cell, which ends there.
  expect(collectHits(boxFromPoints(25, 8, 10, 2), cells)).toEqual(['10', '20']);
  expect(collectHits(boxFromPoints(0, 10, 30, 20), cells)).toEqual([]);
});
