/*
 * Checks the geometry of a block's handles and action buttons in points from the block's own
 * corner, so negative values lie before or above it. Several cases feed the centres from
 * `handlePlaces` back into `handleAt` or compare them with `actionPlaces`, so that what is drawn
 * and what can be hit stay in agreement.
 */
import { expect, it } from 'vitest';
import { actionPlaces, HANDLE_SIZES, handleAt, handlePlaces } from './handlePlaces';

const day = { width: 300, height: 100 };

it.each([
  ['in the first corner', { x: 2, y: 2 }, 'start'],
  ['above it', { x: 20, y: -14 }, 'start'],
  ['in the day before', { x: -2, y: 2 }, null],
  ['in the middle', { x: 165, y: 65 }, 'move'],
  ['in the last corner', { x: 290, y: 112 }, 'end'],
  ['in the day after', { x: 302, y: 95 }, null],
  ['on the name', { x: 80, y: 15 }, null],
])('finds the handle under a finger %s', (_, point, handle) => {
  expect(handleAt(point, day, 'touch')).toBe(handle);
});

it('lets a finger hit a block that is narrower than the finger', () => {
  // A target of 44 reaches (44 - 10) / 2 = 17 points beyond each side, so x from -17 to 27 counts.
  const narrow = { width: 10, height: 200 };
  const heldAt = [-18, -10, 5, 20, 28].map((x) => handleAt({ x, y: 100 }, narrow, 'touch'));
  expect(heldAt).toEqual([null, 'move', 'move', 'move', null]);
});

it.each([
  ['on the first edge', { x: 150, y: 3 }, 'start'],
  ['on the last edge', { x: 150, y: 98 }, 'end'],
  ['on the block', { x: 80, y: 40 }, null],
  ['below the block', { x: 150, y: 104 }, null],
])('finds the handle under a mouse %s', (_, point, handle) => {
  expect(handleAt(point, day, 'desktop')).toBe(handle);
});

it.each([
  [300, 100],
  [300, 12],
  [100, 25],
  [80, 25],
  [40, 12],
  [18, 200],
])('keeps the handles of a block of %i × %i apart and within reach', (width, height) => {
  const size = { width, height };
  const { start, move, end } = handlePlaces(size, 'touch');
  for (const [handle, place] of Object.entries({ start, move, end }))
    expect(handleAt(place, size, 'touch')).toBe(handle);
  // The larger of the two offsets counts, not their sum: at 80 × 25 the corners are 26 points
  // aside but 32 above or below.
  for (const corner of [start, end])
    expect(Math.max(Math.abs(corner.x - move.x), Math.abs(corner.y - move.y))).toBeGreaterThanOrEqual(
      HANDLE_SIZES.touch.corner,
    );
});

it('puts as many actions beside the middle as there is room for', () => {
  const xsOf = (width: number, height = 50) =>
    actionPlaces({ width, height }, 'touch', 3).map(({ x }) => x - width / 2);
  // Each disc takes 32 points. At 300 × 50 the corners leave 150 - 28 = 122 points a side, enough
  // for 64 + 16.
  expect(xsOf(300)).toEqual([32, -32, 64]);
  expect(xsOf(160)).toEqual([32, -32]);
  // At half the height, 37.5, the corners are at least 32 away, so their 28 points aren't
  // subtracted and 32 + 16 fits into 60.
  expect(xsOf(120, 75)).toEqual([32, -32]);
});

it('shows a mouse the first action on a low block too', () => {
  expect(actionPlaces({ width: 78, height: 20 }, 'desktop', 1)).toEqual([{ x: 63, y: 10 }]);
});

it.each([
  [120, 50],
  [80, 75],
  [80, 25],
  [40, 12],
  [18, 200],
])('shows a finger the first action on a block of %i × %i, apart from its handles', (width, height) => {
  const size = { width, height };
  const [place, ...others] = actionPlaces(size, 'touch', 2);
  expect(others).toEqual([]);
  // Without a place the distance would be 0, which fails the check.
  for (const { x, y } of Object.values(handlePlaces(size, 'touch')))
    expect(Math.hypot(x - (place?.x ?? x), y - (place?.y ?? y))).toBeGreaterThanOrEqual(HANDLE_SIZES.touch.center);
});
