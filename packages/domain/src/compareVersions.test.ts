/*
 * Checks that version parts compare as numbers, absent ones as 0, and suffixes don't count.
 */
import { expect, it } from 'vitest';
import { compareVersions } from './compareVersions.ts';

it.each([
  ['1.10', '1.9', 1],
  ['1.2', '1.2.0', 0],
  ['2.0.0-beta', '2.0.0', 0],
  ['1.2.3+45', '1.2.4', -1],
])('compares %s with %s as %i', (a, b, sign) => {
  expect(Math.sign(compareVersions(a, b))).toBe(sign);
});
