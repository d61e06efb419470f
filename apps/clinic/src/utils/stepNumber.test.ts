/*
 * Runs `stepNumber` through a table of steps, with and without bounds and wrapping.
 */
import { expect, it } from 'vitest';
import { type StepBounds, stepNumber } from './stepNumber';

const clock = { min: 0, max: 59, onWrap: () => {} };
/**
 * Answering false holds the value at the bound, so 59 stays 59; `clock` answers undefined, which
 * lets it go on to 0.
 */
const stopped = { ...clock, onWrap: () => false };

it.each<[number | null, 1 | -1, number, StepBounds, number]>([
  [7, 1, 10, {}, 10],
  [27, -1, 10, {}, 20],
  [null, 1, 1, { min: 1 }, 2],
  [null, -1, 1, { min: 1 }, 1],
  [5, 1, 1, { max: 5 }, 5],
  [59, 1, 1, clock, 0],
  [0, -1, 1, clock, 59],
  [55, 1, 10, clock, 0],
  [59, 1, 1, stopped, 59],
  [0, -1, 1, stopped, 0],
])('steps from %s by %i × %i within %o to %i', (value, direction, step, bounds, next) => {
  expect(stepNumber(value, direction, step, bounds)).toBe(next);
});
