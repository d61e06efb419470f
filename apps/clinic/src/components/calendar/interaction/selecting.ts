import { type GridCell, mapSelectionToCells } from '../cells';
import type { GridGeometry } from './gridController.types';
import { type GridPlace, inCells, laneAt } from './gridPlaces';
import { dragSnapRows, snapRow } from './snapping';

/** All cells between two places, whichever came first, in the lane of the first one. */
export const cellsBetween = (from: GridPlace, to: GridPlace, grid: GridGeometry): GridCell[] => {
  const lane = laneAt(from, grid);
  const box = { startX: from.column, startY: from.row, endX: to.column, endY: to.row };
  return mapSelectionToCells(box, inCells(grid)).map((cell) => (lane === undefined ? cell : { ...cell, lane }));
};

/** The half hour that a press selects: a quarter of an hour is too short for most appointments. */
export const halfHourAt = ({ column, row }: GridPlace, grid: GridGeometry): GridCell[] => {
  const { minutePrecision, cellHeight, firstVisibleRow, lastVisibleRow } = grid;
  const rows = Math.max(1, Math.floor(30 / minutePrecision));
  const pressed = snapRow(Math.floor(row), dragSnapRows(cellHeight, minutePrecision), firstVisibleRow);
  const first = Math.max(firstVisibleRow, Math.min(pressed, lastVisibleRow - rows));
  return cellsBetween({ column, row: first }, { column, row: first + rows - 1 }, grid);
};
