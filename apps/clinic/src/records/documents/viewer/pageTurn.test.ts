import { expect, it } from 'vitest';
import { pageTurn } from './pageTurn';

it.each([
  ['far to the right', 130, 0, 1],
  ['far to the left', -130, 0, -1],
  ['no more than a quarter of the page', 100, 0, 0],
  ['little, but fast', 20, 501, 1],
  ['little, but fast to the left', -20, -501, -1],
  ['little and slowly', 20, 300, 0],
])('in Arabic, a drag that went %s turns by %s', (_, distance, speed, turned) => {
  expect(pageTurn(distance, speed, 400, true)).toBe(turned);
  expect(pageTurn(distance, speed, 400, false)).toBe(turned === 0 ? 0 : -turned);
});
