/*
 * Checks where arrow keys lead in a small right-to-left week, whose boxes are computed rather than
 * rendered.
 */
import { expect, it } from 'vitest';
import { ARROWS, nextBlock } from './nextBlock';

/**
 * Days are 150 points apart, and lanes share 120 of them. The second of two lanes on Sunday starts
 * at -150 - 2 * 60 = -270.
 */
const block = (name: string, column: number, top: number, lane = 0, lanes = 1) => {
  const width = 120 / lanes;
  return { name, column, left: -column * 150 - (lane + 1) * width, top, width, height: 50 };
};
/** Right to left: later days lie further left. Monday has no blocks. */
const BLOCKS = [
  block('Saturday 9', 0, 900),
  block('Saturday 18', 0, 1800),
  block('Sunday 9, first', 1, 900, 0, 2),
  block('Sunday 9, second', 1, 920, 1, 2),
  block('Tuesday 8', 3, 800),
  block('Tuesday 17', 3, 1700),
  block('Wednesday 9', 4, 900),
];

// A day outweighs any difference in time: from Saturday 9, the Sunday blocks cost 1,000,000 and
// 1,000,020, so the first wins.
it.each([
  ['Saturday 9', 'ArrowDown', 'Saturday 18'],
  ['Saturday 18', 'ArrowDown', undefined],
  ['Saturday 18', 'ArrowUp', 'Saturday 9'],
  ['Saturday 9', 'ArrowLeft', 'Sunday 9, first'],
  ['Sunday 9, first', 'ArrowLeft', 'Sunday 9, second'],
  ['Sunday 9, second', 'ArrowLeft', 'Tuesday 8'],
  ['Saturday 9', 'ArrowRight', undefined],
  ['Wednesday 9', 'ArrowRight', 'Tuesday 8'],
])('goes from %s by %s to %s', (from, key, to) => {
  const start = BLOCKS.find(({ name }) => name === from);
  const arrow = ARROWS[key];
  expect(start && arrow && nextBlock(start, BLOCKS, arrow)?.name).toBe(to);
});
