/*
 * Checks window sizes around each limit: 1000 wide is too narrow for labels beside, 320 by 256 too
 * narrow for the side, and a height of 0 counts as portrait.
 */
import { expect, it } from 'vitest';
import { resolveTabBarMode } from './resolveTabBarMode';

it.each([
  [800, 800, 'side', 'below'],
  [1280, 800, 'side', 'beside'],
  [1000, 600, 'side', 'below'],
  [400, 800, 'bottom', 'below'],
  [1200, 1600, 'bottom', 'below'],
  [400, 0, 'bottom', 'below'],
  [320, 256, 'bottom', 'below'],
  [568, 320, 'side', 'below'],
])('in a window of %d by %d, puts the bar at the %s and its labels %s', (width, height, placement, labelPlacement) => {
  expect(resolveTabBarMode({ width, height, isTouch: true })).toEqual({ placement, labelPlacement, isTouch: true });
});
