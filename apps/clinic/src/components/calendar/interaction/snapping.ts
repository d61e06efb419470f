/** Half an hour that is drawn lower than this can't be aimed at in parts. In points. */
export const SNAP_HALF_HOUR_BELOW_PX = 16;

/** The number of rows that a drag goes by: all of a half hour where the grid is zoomed out, else 1. */
export const dragSnapRows = (cellHeight: number, minutePrecision: number) => {
  const rowsOfHalfHour = 30 / minutePrecision;
  if (rowsOfHalfHour <= 1 || !Number.isInteger(rowsOfHalfHour)) return 1;
  return cellHeight * rowsOfHalfHour < SNAP_HALF_HOUR_BELOW_PX ? rowsOfHalfHour : 1;
};

/** The last row to snap to before a row, but none before `minRow`. */
export const snapRow = (row: number, step: number, minRow = Number.NEGATIVE_INFINITY) =>
  step <= 1 ? row : Math.max(minRow, Math.floor(row / step) * step);
