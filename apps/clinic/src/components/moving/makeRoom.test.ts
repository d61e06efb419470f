/*
 * Checks the index and the shifts that `makeRoom` returns for drags in both directions.
 */
import { expect, it } from 'vitest';
import { makeRoom } from './makeRoom';

// Rows of different heights, with gaps of 4.
const rows = [
  { top: 0, height: 40 },
  { top: 44, height: 100 },
  { top: 148, height: 40 },
  { top: 192, height: 40 },
];

// The second row's middle is at 44 + 50 = 94. Dragged by 53, the first row's lower edge reaches 93
// and it stays; by 55, it reaches 95 and passes.
it.each([
  ['stays until it covers half of the next', 0, 53, 0, [53, 0, 0, 0]],
  ['passes one that is higher', 0, 55, 1, [55, -44, 0, 0]],
  ['passes all', 0, 190, 3, [190, -44, -44, -44]],
  ['makes room of its own height on its way up', 1, -30, 0, [104, -30, 0, 0]],
  ['goes up over two', 3, -100, 1, [0, 44, 44, -100]],
  ['goes up to the top', 3, -192, 0, [44, 44, 44, -192]],
])('%s', (_, from, distance, to, shifts) => {
  expect(makeRoom(rows, from, distance)).toEqual({ to, shifts });
});
