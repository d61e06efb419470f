/*
 * Checks how finger distances and speeds turn into page positions, in both reading directions and
 * with the limit of one page.
 */
import { expect, it } from 'vitest';
import { positionUnderFinger, releasedAt } from './swiping';

const rtl = { slot: 0, step: 915, direction: 'rtl' } as const;
const ltr = { ...rtl, direction: 'ltr' } as const;

it.each([
  [rtl, 0, 183, 0.2],
  [ltr, 0, 183, -0.2],
  [rtl, 0.4, -183, 0.2],
  [rtl, 0, 1400, 1],
  [{ ...rtl, slot: 3 }, 3, -1400, 2],
])('moves the pages with the finger: %j from %d by %d points', (swipe, from, distance, position) => {
  expect(positionUnderFinger(swipe, from, distance)).toBeCloseTo(position);
});

// The fast swipe adds 3500 / 915 * 0.15, about 0.57 pages, to 0.02 and rounds to 1.
it.each([
  ['a short, slow one', rtl, 20 / 915, 0, 0],
  ['more than half a page', rtl, 0.6, 0, 1],
  ['a short, fast one', rtl, 20 / 915, 3500, 1],
  ['one that is fast, but turns back', rtl, 0.6, -3500, 0],
  ['a short, fast one in a left-to-right calendar', ltr, -20 / 915, 3500, -1],
  ['a very fast one', rtl, 0.9, 20_000, 1],
])('comes to rest after %s', (_name, swipe, position, velocity, slot) => {
  // Adding 0 turns -0 into 0, which `toBe` tells apart.
  expect(releasedAt(swipe, position, velocity).target + 0).toBe(slot);
});
