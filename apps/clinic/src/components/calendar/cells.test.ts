/*
 * Checks the conversions between points, cells, runs of cells and times of day. Cells are written
 * as "column,row" and parsed by `toCells`, which keeps the tables short. Rows count from midnight
 * even in the grid that shows only part of the day, so both grids share the same numbers and
 * differ only in where they clamp.
 */
import { expect, it } from 'vitest';
import {
  blocksToSpans,
  type CellBox,
  combineContinuousBlocks,
  dayTimeSpanToCellXY,
  mapCellToTimeString,
  mapSelectionToCells,
  pointToCell,
  selectionBoxToDayTimeSpan,
} from './cells';
import type { DayTimeRange } from './dayTime';

const grid = { cellWidth: 100, cellHeight: 20, numRows: 96, numColumns: 7 };
/**
 * With 96 rows a day, each is 15 minutes: rows 28 to 79 are shown, from 7:00 until 20:00.
 */
const workingHours = { ...grid, firstVisibleRow: 28, lastVisibleRow: 80 };
const box = (startX: number, startY: number, endX: number, endY: number): CellBox => ({ startX, startY, endX, endY });
/**
 * Splitting an empty text gives one empty string, which has to be dropped, or it would become the
 * cell 0,0.
 */
const toCells = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((cell) => cell.split(',').map(Number))
    .map(([column = 0, row = 0]) => ({ column, row }));

// Only the part inside the shown cells is kept. A box from 1620 to 1700 covers rows 81 to 85; cut
// at row 79, its range runs backwards and is empty.
it.each([
  ['from its lower end corner', box(250, 410, 120, 455), grid, true, '1,20 1,21 1,22 2,20 2,21 2,22'],
  ['from there without `flip`, which selects nothing', box(250, 410, 120, 455), grid, false, ''],
  ['beyond the last column', box(650, 410, 900, 430), grid, true, '6,20 6,21'],
  ['before the first one', box(-50, 45, 10, 50), grid, true, '0,2'],
  ['above the hours that are shown', box(0, 0, 0, 580), workingHours, true, '0,28 0,29'],
  ['below them', box(0, 1580, 0, 9000), workingHours, true, '0,79'],
  ['wholly below them, which selects nothing', box(0, 1620, 0, 1700), workingHours, true, ''],
])('selects the cells of a box that is drawn %s', (_, selection, cells, flip, expected) => {
  expect(mapSelectionToCells(selection, cells, flip)).toEqual(toCells(expected));
});

// Unlike a selection, a point outside is moved to the nearest shown cell: 1920 / 20 is row 96,
// which becomes 95 or 79.
it.each([
  [650, 745, 'the working hours', workingHours, '6,37'],
  [-1, -1, 'the whole day', grid, '0,0'],
  [-1, -1, 'the working hours', workingHours, '0,28'],
  [700, 1920, 'the whole day', grid, '6,95'],
  [700, 1920, 'the working hours', workingHours, '6,79'],
])('finds the cell nearest to %i, %i in a grid of %s', (x, y, _, cells, expected) => {
  expect([pointToCell({ x, y }, cells)]).toEqual(toCells(expected));
});

// Input order doesn't matter. A gap in the rows splits a run only within one column; between
// columns, only a skipped column does.
it.each([
  ['', []],
  ['0,1 0,2 0,4', ['0,1-0,2', '0,4-0,4']],
  ['0,4 0,2 0,3', ['0,2-0,4']],
  ['0,1 1,1', ['0,1-1,1']],
  ['0,1 2,1', ['0,1-0,1', '2,1-2,1']],
])('joins the cells "%s" into runs', (cells, runs) => {
  expect(
    combineContinuousBlocks(toCells(cells)).map(
      ({ columnStart, columnEnd, rowStart, rowEnd }) => `${columnStart},${rowStart}-${columnEnd},${rowEnd}`,
    ),
  ).toEqual(runs);
});

it('converts cells and runs into times; the last row of a day ends at 24:00', () => {
  expect(mapCellToTimeString({ column: 2, row: 37 }, 15)).toEqual({ day: 2, hours: 9, minutes: 15 });
  expect(blocksToSpans([{ columnStart: 3, columnEnd: 3, rowStart: 0, rowEnd: 95 }], 15)).toEqual([
    { start: { day: 3, hours: 0, minutes: 0 }, end: { day: 3, hours: 24, minutes: 0 } },
  ]);
});

// Minutes count forward from a negative hour: -10 hours and 15 minutes are -585 minutes, or row
// -39.
it.each<[string, DayTimeRange, CellBox]>([
  [
    'over midnight',
    { start: { day: 1, hours: 23, minutes: 30 }, end: { day: 2, hours: 0, minutes: 45 } },
    box(1, 94, 2, 3),
  ],
  [
    'between the lines',
    { start: { day: 0, hours: 9, minutes: 10 }, end: { day: 0, hours: 9, minutes: 55 } },
    box(0, 36 + 2 / 3, 0, 39 + 2 / 3),
  ],
  [
    'from a day before',
    { start: { day: 0, hours: -10, minutes: 15 }, end: { day: 0, hours: 12, minutes: 0 } },
    box(0, -39, 0, 48),
  ],
])('turns a span %s into rows, and back', (_, span, cells) => {
  expect(dayTimeSpanToCellXY(span, 15)).toEqual(cells);
  // Fractions must come back as whole minutes: row 36 2/3 is minute 550, which is 9:10.
  expect(selectionBoxToDayTimeSpan(cells, 15)).toEqual(span);
});
