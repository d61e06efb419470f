const HOURS_OF_DAY = 24;
/** The heights of an hour, in points, from which on there is room for a line at each half hour, and at each hour. */
const HALF_HOURS_FROM = 32;
const EVERY_HOUR_FROM = 12;

/** The line above a row: solid at an hour, dashed at a half hour. Rows are counted from midnight. */
export const ruleStyleForRow = (row: number, rowCount: number, hourHeight: number): 'solid' | 'dashed' | null => {
  const rowsPerHour = rowCount / HOURS_OF_DAY;
  // The header's border is the first line.
  if (row === 0 || rowsPerHour < 1 || !Number.isInteger(rowsPerHour)) return null;
  if (row % rowsPerHour > 0) {
    const isHalfHour = rowsPerHour >= 4 && row % (rowsPerHour / 2) === 0;
    return isHalfHour && hourHeight >= HALF_HOURS_FROM ? 'dashed' : null;
  }
  return hourHeight >= EVERY_HOUR_FROM || (row / rowsPerHour) % 2 === 0 ? 'solid' : null;
};
