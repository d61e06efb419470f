/*
 * Checks the placing of a square in a picture of 1000 by 600.
 */
import { expect, it } from 'vitest';
import { squareAround } from './squareAround';

it.each([
  ['where it is wanted', { x: 500, y: 300 }, 200, { left: 400, top: 200 }],
  ['not beyond the upper left', { x: 20, y: 30 }, 200, { left: 0, top: 0 }],
  ['not beyond the lower right', { x: 990, y: 590 }, 200, { left: 800, top: 400 }],
  ['as high as the whole picture', { x: 500, y: 0 }, 600, { left: 200, top: 0 }],
])('places the square %s', (_, centre, side, place) => {
  // The third case wants left 990 - 100 = 890, but 1000 - 200 = 800 is the furthest.
  expect(squareAround(centre, side, { width: 1000, height: 600 })).toEqual({ ...place, side });
});
