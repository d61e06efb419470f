import type { GridCell, MoveTarget, ResizeTarget } from './cells';

export type GridPointer = 'touch' | 'pen' | 'mouse';

/** What goes on in one calendar. Its parts follow the fields that they need, so that a drag draws only its preview. */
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
  /** The mouse over the grid, in points: from its start edge, and from midnight, as the rows are counted. */
  pointer: { x: number; y: number } | null;
};

/** Nothing goes on yet. */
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
  /** Of a whole day. */
  numRows: number;
  cellWidth: number;
  /** At rest; what follows a pinch reads the live one. */
  cellHeight: number;
  /** The first row that is shown, and the one after the last. */
  firstVisibleRow: number;
  lastVisibleRow: number;
};
