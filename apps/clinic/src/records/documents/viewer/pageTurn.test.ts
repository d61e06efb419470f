/*
 * Checks how far or fast a drag must go to turn a page 400 points wide, in both reading
 * directions.
 */
import { expect, it } from 'vitest';
import { pageTurn } from './pageTurn';

// A quarter of 400 is 100, and exactly 100 turns nothing.
it.each([
  ['far to the right', 1, 130, 0],
  ['far to the left', -1, -130, 0],
  ['no more than a quarter of the page', 0, 100, 0],
  ['little, but fast to the right', 1, 20, 501],
  ['little, but fast to the left', -1, -20, -501],
  ['little and slowly', 0, 20, 300],
])('a drag that went %s turns by %i pages in Arabic, and the other way in English', (_, turned, distance, speed) => {
  expect(pageTurn(distance, speed, 400, true)).toBe(turned);
  // `toBe` tells -0 from 0, so zero isn't negated.
  expect(pageTurn(distance, speed, 400, false)).toBe(turned === 0 ? 0 : -turned);
});
