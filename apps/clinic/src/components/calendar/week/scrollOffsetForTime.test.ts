/*
 * Checks scroll offsets in a day of 96 quarter-hour rows, 20 points each, seen through a viewport
 * of 600 points; each case overrides part of this.
 */
import { expect, it } from 'vitest';
import { scrollOffsetForTime } from './scrollOffsetForTime';

const wholeDay = { minutePrecision: 15, cellHeight: 20, firstVisibleRow: 0, visibleRowCount: 96, viewportHeight: 600 };

// 7:30 is row 30, at 600 points: less a third of the viewport that is 400, less 30 minutes (40
// points) it is 560. The bottom is 96 * 20 - 600 = 1320. With 28 rows hidden above, 12:00 is row
// 20, so 400 - 200 = 200.
it.each([
  ['a third down', 7, 30, {}, 400],
  ['nearly to the top for the beginning of a day', 7, 30, { isBeginning: true }, 560],
  ['no further than the top', 0, 15, {}, 0],
  ['no further than the bottom', 23, 45, {}, 1320],
  ['by as much less as hours are hidden above', 12, 0, { firstVisibleRow: 28, visibleRowCount: 68 }, 200],
  ['to the top for an hour above it', 0, 15, { firstVisibleRow: 28, visibleRowCount: 68 }, 0],
  ['not at all where the whole day is visible', 12, 0, { viewportHeight: 2000 }, 0],
])('scrolls %s', (_, hours, minutes, changes, offset) => {
  expect(scrollOffsetForTime({ ...wholeDay, hours, minutes, ...changes })).toBe(offset);
});
