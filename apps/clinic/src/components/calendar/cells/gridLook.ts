/** Sizes in points. */
export const VERTICAL_HEADER_WIDTH = 85;
export const DAY_NUMBER_ROW_HEIGHT = 64;
export const ALL_DAY_CHIP_HEIGHT = 30;
export const ALL_DAY_CHIP_GAP = 4;
const BAND_PADDING = 4;

/** A day shows this many chips, and the number of the others. */
export const ALL_DAY_VISIBLE_ROWS = 3;

const shownRows = (rows: number) => Math.max(1, Math.min(rows, ALL_DAY_VISIBLE_ROWS));

/** The height of the all-day row for this many chips below each other. */
export const allDayBandHeight = (rows: number) =>
  BAND_PADDING + shownRows(rows) * ALL_DAY_CHIP_HEIGHT + (shownRows(rows) - 1) * ALL_DAY_CHIP_GAP;

/** How many chips the all-day row must have room for. `counts` is how many each day has. */
export const allDayBandRowsFromCounts = (counts: ReadonlyMap<number, number>) =>
  shownRows(Math.max(1, ...counts.values()));

/** From this height of an hour on, the lines where working hours begin and end have room for text. */
const BOUNDARY_TEXT_FROM = 44;
export const showsBoundaryText = (hourHeight: number) => hourHeight >= BOUNDARY_TEXT_FROM;
