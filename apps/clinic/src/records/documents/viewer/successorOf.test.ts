/*
 * Checks which document is shown after a deletion. Letters stand for ids: the full order is
 * `abcd`, and `left` holds those that remain.
 */
import { expect, it } from 'vitest';
import { successorOf } from './successorOf';

it.each([
  ['the next one', 'b', 'acd', 'c'],
  ['the next one that is left', 'b', 'ad', 'd'],
  ['at the end, the one before', 'd', 'abc', 'c'],
  ['nothing when none is left', 'b', '', null],
])('shows %s in place of a deleted document', (_, gone, left, successor) => {
  expect(successorOf(gone, [...'abcd'], [...left])).toBe(successor);
});
