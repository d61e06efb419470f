import type { DayTimeSpan } from './dayTime';

/** Rows begin at midnight, whichever of them are shown. */
export type GridCell = { column: number; row: number };

/** A span in cells: columns, and the lines between rows. */
export type CellBox = { startX: number; startY: number; endX: number; endY: number };

/** A run of cells, its last row and column included. */
export type CellBlock = { columnStart: number; columnEnd: number; rowStart: number; rowEnd: number };

export type MoveTarget = {
  id: string | undefined;
  /** As it was when it was picked up. */
  span: DayTimeSpan;
  /** Where it would begin. */
  targetCell: GridCell;
  /** What would be dropped now. Its length is that of `span`, and its first day is on the page. */
  preview: DayTimeSpan;
};

export type ResizeTarget = {
  id: string | undefined;
  span: DayTimeSpan;
  edge: 'start' | 'end';
  targetCellSize: CellBox;
  preview: DayTimeSpan;
};
