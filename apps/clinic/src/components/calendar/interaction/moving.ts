import { mapCellToTimeString } from '../cells';
import { absoluteMinute, type DayTime, type DayTimeSpan, minuteOfDay } from '../dayTime';
import type { GridGeometry } from './gridController.types';
import type { GridPlace } from './gridPlaces';
import { PRESS_DISTANCE } from './pressLimits';
import { dragSnapRows, snapRow } from './snapping';

/**
 * The line that something goes to which is dragged from `row`: the nearest one within the shown hours. What is hardly
 * moved stays, also between two lines or among hidden hours.
 */
export const rowAfter = (row: number, travelled: number, highestRow: number, grid: GridGeometry) => {
  const step = dragSnapRows(grid.cellHeight, grid.minutePrecision);
  if (Math.abs(travelled) < step / 2) return row;
  const snapped = snapRow(Math.floor(row + travelled + step / 2), step);
  return Math.max(Math.min(row, grid.firstVisibleRow), Math.min(snapped, Math.max(row, highestRow)));
};

/** Begun rows count. */
export const rowsOf = ({ start, end }: DayTimeSpan, { minutePrecision }: GridGeometry) =>
  Math.ceil((absoluteMinute(end) - absoluteMinute(start)) / minutePrecision);

/**
 * When something begins that was taken up at one place and is at another now: it need not have been held in its first
 * day. `rowsToKeep` is how much of it must lie before the end of the day.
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
  // Who holds it near another day and pulls it up or down drifts into that one.
  const hasLeft = Math.abs(now.column - held.column) * grid.cellWidth > PRESS_DISTANCE;
  const day = start.day + (hasLeft ? Math.floor(now.column) - Math.floor(held.column) : 0);
  return moved === row ? { ...start, day } : mapCellToTimeString({ column: day, row: moved }, grid.minutePrecision);
};
