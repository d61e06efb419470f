import type { GridCell, MoveTarget, ResizeTarget } from './cells';

export type GridPointer = 'touch' | 'pen' | 'mouse';

/** What the user is doing in a calendar. Components observe single fields of it: a drag renders its preview alone. */
export type CalendarState = {
  direction: 'ltr' | 'rtl';
  minutePrecision: number;
  /** Null unless a block is being moved; changes once a cell. */
  moveTargetCell: MoveTarget | null;
  resizeTargetCell: ResizeTarget | null;
  /** The empty cells that are being selected. */
  selectedCells: GridCell[] | null;
  /** The block that shows its handles: a finger rested on it, or it is under the mouse or has the keyboard. */
  chosenBlock: { id: string; column: number; isByFinger: boolean } | null;
  /** The empty cell under the mouse. */
  hoveredCell: GridCell | null;
  /** The mouse over the grid, in points from its start edge and from midnight. */
  pointer: { x: number; y: number } | null;
};

/** The state in which the user does nothing. */
export const IDLE: Omit<CalendarState, 'direction' | 'minutePrecision'> = {
  moveTargetCell: null,
  resizeTargetCell: null,
  selectedCells: null,
  chosenBlock: null,
  hoveredCell: null,
  pointer: null,
};

export type GridState = {
  numColumns: number;
  /** The rows of a whole day, also those that are not shown. */
  numRows: number;
  cellWidth: number;
  /** The height outside of a pinch; during one, `GridGeometry` has the current height. */
  cellHeight: number;
  /** The first row that is shown, and the one after the last. */
  firstVisibleRow: number;
  lastVisibleRow: number;
};
