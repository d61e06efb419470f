/*
 * Checks the arithmetic for rows that scroll sideways, with plain numbers instead of rendered
 * elements.
 */
import { expect, it } from 'vitest';
import { hiddenSides, scrollToShow } from './edges';

/**
 * Can scroll by at most 500 - 300 = 200.
 */
const row = { content: 500, visible: 300 };

it('fades an edge only while more lies beyond it', () => {
  expect(hiddenSides({ left: 200, ...row })).toEqual({ left: true, right: false });
  expect(hiddenSides({ left: 100, ...row })).toEqual({ left: true, right: true });
  // An offset of 3 is within the tolerance of 4.
  expect(hiddenSides({ left: 3, ...row })).toEqual({ left: false, right: true });
  expect(hiddenSides({ left: 0, content: 280, visible: 300 })).toEqual({ left: false, right: false });
});

it('scrolls no further than needed to show an item whole, clear of the fading edges', () => {
  expect(scrollToShow({ x: 250, width: 56 }, { left: 200, ...row })).toBe(200);
  // Leaves the margin of 36 before the item: 100 - 36 = 64.
  expect(scrollToShow({ x: 100, width: 56 }, { left: 200, ...row })).toBe(64);
  // Here the right side decides: 300 + 56 + 36 - 300 = 92.
  expect(scrollToShow({ x: 300, width: 56 }, { left: 0, ...row })).toBe(92);
  expect(scrollToShow({ x: 0, width: 56 }, { left: 200, ...row })).toBe(0);
});
