/** A half hour that is lower than this, in points, is too small for aiming at parts of it. */
export const SNAP_HALF_HOUR_BELOW_PX = 16;

/** The number of rows in a drag's step: a half hour where the grid is zoomed out, else one row. */
export const dragSnapRows = (cellHeight: number, minutePrecision: number) => {
  const rowsOfHalfHour = 30 / minutePrecision;
  if (rowsOfHalfHour <= 1 || !Number.isInteger(rowsOfHalfHour)) return 1;
  return cellHeight * rowsOfHalfHour < SNAP_HALF_HOUR_BELOW_PX ? rowsOfHalfHour : 1;
};

/** Rounds a row down to a step, but not below `minRow`. */
export const snapRow = (row: number, step: number, minRow = Number.NEGATIVE_INFINITY) =>
  step <= 1 ? row : Math.max(minRow, Math.floor(row / step) * step);
