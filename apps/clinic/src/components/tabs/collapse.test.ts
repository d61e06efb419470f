import { expect, it } from 'vitest';
import {
  collapsedActionsLook,
  collapseShifts,
  isCollapsed,
  lineUnder,
  pageAfterSwipe,
  restingOffset,
  roomToCollapse,
} from './collapse';

it.each([
  // scrolled, details below the tabs, how far the block, the details and the tab's own header move up
  [0, false, 0, 0, 0],
  [50, false, 50, 0, 0],
  [300, false, 120, 0, 180],
  [50, true, 0, 50, 50],
  [300, true, 0, 120, 300],
  // Pulled beyond its top, as phones allow.
  [-40, false, 0, 0, 0],
])('scrolled by %i with details of 120 (below the tabs: %s)', (offset, isBelowTabBar, block, details, ownHeader) => {
  expect(collapseShifts(offset, 120, isBelowTabBar)).toEqual({ block, details, ownHeader });
});

it.each([
  [70, 0, false],
  [100, 3 / 7, false],
  [101, 31 / 70, true],
  [105, 0.5, true],
  [140, 1, true],
  [900, 1, true],
])('shows the actions above details of 200 that are scrolled by %i', (offset, opacity, isReachable) => {
  const look = collapsedActionsLook(offset, 200);
  expect(look.opacity).toBeCloseTo(opacity);
  expect(look.x).toBeCloseTo((1 - opacity) * 10);
  expect(isCollapsed(offset, 200)).toBe(isReachable);
});

it('shows no actions while the height of the details is unknown', () => {
  expect(collapsedActionsLook(300, 0).opacity).toBe(0);
  expect(isCollapsed(300, 0)).toBe(false);
});

it.each([
  [0, 0],
  [40, 0],
  [80, 120],
  [120, 120],
  [500, 500],
])('moves details of 120 that are released at %i to %i', (offset, resting) => {
  expect(restingOffset(offset, 120)).toBe(resting);
});

it.each([
  // A list that fits stays still; one that is too long by a little can push all of the details away.
  [580, 0],
  [610, 110],
  [719, 1],
  [5000, 0],
])('for a list of %i in a window of 600 with details of 120, adds %i', (content, room) => {
  expect(roomToCollapse(content, 600, 120)).toBe(room);
});

it.each([
  // from page, let go at, speed in pages a second: the page that comes to rest
  [1, 1.4, 0, 1],
  [1, 1.6, 0, 2],
  [1, 1.2, 2, 2],
  [1, 1.6, -2, 1],
  [1, 0.9, -9, 0],
  [0, -0.2, -9, 0],
  [2, 2.3, 9, 2],
])('from tab %i, let go at %f with a speed of %f, turns to %i', (index, position, speed, reached) => {
  expect(pageAfterSwipe(index, position, speed, 3)).toBe(reached);
});

it('draws the line under a tab as wide as the tab, and moves it along while another is swiped in', () => {
  const tabs = [
    { x: 300, width: 60 },
    { x: 200, width: 80 },
  ];
  expect(lineUnder(0, tabs)).toEqual({ x: 280, scaleX: 0.6 });
  expect(lineUnder(0.5, tabs)).toEqual({ x: 235, scaleX: 0.7 });
  expect(lineUnder(1, tabs)).toEqual({ x: 190, scaleX: 0.8 });
  expect(lineUnder(1, [tabs[0], { x: 0, width: 0 }])).toEqual({ opacity: 0 });
});
