import { expect, it } from 'vitest';
import { desiredOrientation } from './desiredOrientation';

it.each([
  [599, 1000, 'portrait'],
  [1000, 599, 'portrait'],
  [600, 1000, 'any'],
  [800, 1000, 'any'],
])('for a window of %i by %i, chooses "%s"', (width, height, orientation) => {
  expect(desiredOrientation(width, height)).toBe(orientation);
});
