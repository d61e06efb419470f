import { mapCellToTimeString } from '../cells';
import { absoluteMinute, type DayTime, type DayTimeSpan, minuteOfDay } from '../dayTime';
import type { GridGeometry } from './gridController.types';
import type { GridPlace } from './gridPlaces';
import { PRESS_DISTANCE } from './pressLimits';
import { dragSnapRows, snapRow } from './snapping';

/**
 * The row to which a drag moves something that was at `row`: the nearest one within the shown hours. A very short drag
 * leaves it where it is, even between two lines or among hidden hours.
 */
export const rowAfter = (row: number, travelled: number, highestRow: number, grid: GridGeometry) => {
  const step = dragSnapRows(grid.cellHeight, grid.minutePrecision);
  if (Math.abs(travelled) < step / 2) return row;
  const snapped = snapRow(Math.floor(row + travelled + step / 2), step);
  return Math.max(Math.min(row, grid.firstVisibleRow), Math.min(snapped, Math.max(row, highestRow)));
};

/** How many rows a span takes, begun ones included. */
export const rowsOf = ({ start, end }: DayTimeSpan, { minutePrecision }: GridGeometry) =>
  Math.ceil((absoluteMinute(end) - absoluteMinute(start)) / minutePrecision);

/**
 * The start of a span after it was dragged from one place to another, neither of which needs to lie in its first day.
 * `rowsToKeep` is how much of the span must lie before the end of the day.
 */
export const startAfter = (
  { start }: DayTimeSpan,
  held: GridPlace,
  now: GridPlace,
  grid: GridGeometry,
  rowsToKeep = 1,
): DayTime => {
  const row = minuteOfDay(start) / grid.minutePrecision;
  const moved = rowAfter(row, now.row - held.row, grid.lastVisibleRow - rowsToKeep, grid);
  // A pointer that holds the block near the next day and moves it up or down drifts into that day.
  const hasLeft = Math.abs(now.column - held.column) * grid.cellWidth > PRESS_DISTANCE;
  const day = start.day + (hasLeft ? Math.floor(now.column) - Math.floor(held.column) : 0);
  return moved === row ? { ...start, day } : mapCellToTimeString({ column: day, row: moved }, grid.minutePrecision);
};
