import {
  absoluteMinute,
  type DayTime,
  type DayTimeRange,
  type DayTimeSpan,
  dayTimeAt,
  lastDayOf,
  MINUTES_OF_DAY,
  minuteOfDay,
} from './dayTime';

/** Rows are counted from midnight, whichever of them are shown. */
export type GridCell = {
  column: number;
  row: number;
  /** The key of the cell's fixed lane, where the page has fixed lanes. */
  lane?: string;
};

/** A span in cells: columns, and the lines between rows. */
export type CellBox = { startX: number; startY: number; endX: number; endY: number };

/** A run of cells, its last row and column included. */
export type CellBlock = { columnStart: number; columnEnd: number; rowStart: number; rowEnd: number };

export type MoveTarget = {
  id: string | undefined;
  /** The span as it was when the drag began. */
  span: DayTimeSpan;
  /** The cell in which a drop would make it begin. */
  targetCell: GridCell;
  /** The span after a drop at this moment. It is as long as `span`, and begins on the shown page. */
  preview: DayTimeSpan;
};

export type ResizeTarget = {
  id: string | undefined;
  span: DayTimeSpan;
  edge: 'start' | 'end';
  targetCellSize: CellBox;
  preview: DayTimeSpan;
};

type Grid = {
  cellWidth: number;
  cellHeight: number;
  numRows: number;
  numColumns: number;
  firstVisibleRow?: number;
  /** The row after the last one that is shown. */
  lastVisibleRow?: number;
};

const clamp = (value: number, lowest: number, highest: number) => Math.max(lowest, Math.min(value, highest));

export const visibleRowBounds = (numRows: number, firstVisibleRow = 0, lastVisibleRow = numRows) => ({
  first: firstVisibleRow,
  last: lastVisibleRow,
});

/** The shown cell that is nearest to a point, counted from the start edge and from midnight. */
export const pointToCell = ({ x, y }: { x: number; y: number }, grid: Grid): GridCell => {
  const { first, last } = visibleRowBounds(grid.numRows, grid.firstVisibleRow, grid.lastVisibleRow);
  return {
    column: clamp(Math.floor(x / grid.cellWidth), 0, grid.numColumns - 1),
    row: clamp(Math.floor(y / grid.cellHeight), first, last - 1),
  };
};

const countUp = (from: number, to: number) => Array.from({ length: Math.max(0, to - from + 1) }, (_, at) => from + at);

/** The shown cells that a box in points touches, column by column; with `flip` it may be drawn in any direction. */
export const mapSelectionToCells = (box: CellBox, grid: Grid, flip = true): GridCell[] => {
  const columns = [Math.floor(box.startX / grid.cellWidth), Math.floor(box.endX / grid.cellWidth)] as const;
  const rows = [Math.floor(box.startY / grid.cellHeight), Math.floor(box.endY / grid.cellHeight)] as const;
  const inOrder = ([start, end]: readonly [number, number]) =>
    flip && start > end ? ([end, start] as const) : ([start, end] as const);
  const [startColumn, endColumn] = inOrder(columns);
  const [startRow, endRow] = inOrder(rows);
  const { first, last } = visibleRowBounds(grid.numRows, grid.firstVisibleRow, grid.lastVisibleRow);
  return countUp(Math.max(startColumn, 0), Math.min(endColumn, grid.numColumns - 1)).flatMap((column) =>
    countUp(Math.max(startRow, first), Math.min(endRow, last - 1)).map((row) => ({ column, row })),
  );
};

/** Joins cells into runs. Neighbouring columns are one run, which goes on over the night between them. */
export const combineContinuousBlocks = (cells: readonly GridCell[] | null | undefined): CellBlock[] => {
  const blocks: CellBlock[] = [];
  for (const { column, row } of [...(cells ?? [])].sort((a, b) => a.column - b.column || a.row - b.row)) {
    const open = blocks.at(-1);
    const isApart = !open || column > open.columnEnd + 1 || (column === open.columnEnd && row > open.rowEnd + 1);
    if (isApart) blocks.push({ columnStart: column, columnEnd: column, rowStart: row, rowEnd: row });
    else Object.assign(open, { columnEnd: column, rowEnd: Math.max(open.rowEnd, row) });
  }
  return blocks;
};

/** The time at which a cell begins. */
export const mapCellToTimeString = ({ column, row }: GridCell, minutePrecision: number): DayTime =>
  dayTimeAt(column, row * minutePrecision);

export const blocksToSpans = (blocks: readonly CellBlock[], minutePrecision: number): DayTimeRange[] =>
  blocks.map(({ columnStart, columnEnd, rowStart, rowEnd }) => ({
    start: dayTimeAt(columnStart, rowStart * minutePrecision),
    end: dayTimeAt(columnEnd, (rowEnd + 1) * minutePrecision),
  }));

/** Times between two lines give fractions of rows. An end at midnight is the last line of its day. */
export const dayTimeSpanToCellXY = (span: DayTimeRange, minutePrecision: number): CellBox => {
  const endX = lastDayOf(span);
  return {
    startX: span.start.day,
    startY: minuteOfDay(span.start) / minutePrecision,
    endX,
    endY: (absoluteMinute(span.end) - endX * MINUTES_OF_DAY) / minutePrecision,
  };
};

export const selectionBoxToDayTimeSpan = (box: CellBox, minutePrecision: number): DayTimeRange => ({
  start: dayTimeAt(box.startX, Math.round(box.startY * minutePrecision)),
  end: dayTimeAt(box.endX, Math.round(box.endY * minutePrecision)),
});

/** A CSS length. Elements that are placed in per cent grow with the grid without being rendered again. */
export const dayPercent = (part: number, whole: number) => `${(part / whole) * 100}%` as const;
