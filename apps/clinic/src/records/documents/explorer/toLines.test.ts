/*
 * Checks how rows become lines and how many cells fit a width. Small builders make the rows, and
 * the lines are written back as short strings, so that a whole layout can be compared at a glance.
 */
import { expect, it } from 'vitest';
import type { ExplorerDocument } from '../ExplorerDocument';
import type { ExplorerRow } from './order/buildRows';
import { columnsFor, toLines } from './toLines';

const documents = (...ids: string[]): ExplorerRow[] =>
  ids.map((id) => ({ kind: 'item', doc: { id } as ExplorerDocument }));
const heading = (label: string): ExplorerRow => ({
  kind: 'header',
  groupKey: label,
  label,
  count: 1,
  collapsed: false,
});

it.each<[columns: number, lines: string[]]>([
  [3, ['crown', 'a b c', 'd*', 'folded', 'whitening', 'e f']],
  [1, ['crown', 'a', 'b*', 'c', 'd*', 'folded', 'whitening', 'e', 'f*']],
])('fills lines of %i cells, and starts a new one under each heading', (columns, lines) => {
  // 'folded' has no documents after it, so its heading is directly followed by the next one.
  const rows = [
    heading('crown'),
    ...documents('a', 'b', 'c', 'd'),
    heading('folded'),
    heading('whitening'),
    ...documents('e', 'f'),
  ];
  // A star marks an odd line. With one column, 'e' follows a heading and has none, while 'f' below
  // it has one.
  const written = toLines(rows, columns).map((line) =>
    line.kind === 'header' ? line.label : line.documents.map(({ id }) => id).join(' ') + (line.isOdd ? '*' : ''),
  );
  expect(written).toEqual(lines);
});

// For 358 and 112 the sum is (358 + 8) / (112 + 8) = 3.05, so 3. For a size of 88 it is 3.81,
// which rounds up to 4, so cells may end up narrower than asked.
it.each([
  [358, 112, 3],
  [358, 88, 4],
  [358, 220, 2],
  [976, 112, 8],
  // The width before it is measured.
  [-32, 112, 1],
])('puts as many cells beside each other in %i pixels as their size of %i suggests', (width, size, columns) => {
  expect(columnsFor(width, size, 8)).toBe(columns);
});
