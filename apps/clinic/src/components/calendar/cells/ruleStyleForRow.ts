const HOURS_OF_DAY = 24;
/** In points an hour: lower ones have no room for a line at each half hour, or at each hour. */
const HALF_HOURS_FROM = 32;
const EVERY_HOUR_FROM = 12;

/** The line above a row, counted from midnight: one at each hour, and a lighter one at each half hour. */
export const ruleStyleForRow = (row: number, rowCount: number, hourHeight: number): 'solid' | 'dashed' | null => {
  const rowsPerHour = rowCount / HOURS_OF_DAY;
  // The header draws the first one.
  if (row === 0 || rowsPerHour < 1 || !Number.isInteger(rowsPerHour)) return null;
  if (row % rowsPerHour > 0) {
    const isHalfHour = rowsPerHour >= 4 && row % (rowsPerHour / 2) === 0;
    return isHalfHour && hourHeight >= HALF_HOURS_FROM ? 'dashed' : null;
  }
  return hourHeight >= EVERY_HOUR_FROM || (row / rowsPerHour) % 2 === 0 ? 'solid' : null;
};
