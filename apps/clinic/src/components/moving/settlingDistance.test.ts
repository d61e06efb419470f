/*
 * Follows the remaining distance over a second of frames, from its start to zero.
 */
import { expect, it } from 'vitest';
import { settlingDistance } from './settlingDistance';

const everyFrame = Array.from({ length: 60 }, (_, frame) => (frame * 1000) / 60);

it.each([
  ['let go at rest', 0.4, 0],
  ['thrown at its target', -0.6, 9],
  ['thrown away from it', 0.3, 4],
])('reaches the target within half a second and never overshoots: %s', (_name, distance, speed) => {
  const way = everyFrame.map((ms) => settlingDistance(distance, speed, ms));
  expect(way[0]).toBeCloseTo(distance);
  // A negative product would mean that the number is on the other side of its target.
  expect(way.every((left) => left * distance >= 0)).toBe(true);
  // Frame 30 is at 500 ms.
  expect(way[30]).toBe(0);
  expect(Math.max(...way.map(Math.abs))).toBeLessThan(1);
});

it('begins with the speed of the finger', () => {
  // At 3 per second, the first millisecond covers about 0.003.
  expect(settlingDistance(-0.6, 3, 1) - settlingDistance(-0.6, 3, 0)).toBeCloseTo(0.003, 3);
});
