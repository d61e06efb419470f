/** In points. */
export const VERTICAL_HEADER_WIDTH = 85;
export const DAY_NUMBER_ROW_HEIGHT = 64;
export const ALL_DAY_CHIP_HEIGHT = 30;
export const ALL_DAY_CHIP_GAP = 4;
const BAND_PADDING = 4;

/** Further ones are counted. */
export const ALL_DAY_VISIBLE_ROWS = 3;

const shownRows = (rows: number) => Math.max(1, Math.min(rows, ALL_DAY_VISIBLE_ROWS));

/** Of the row above the hours, for so many chips below each other. */
export const allDayBandHeight = (rows: number) =>
  BAND_PADDING + shownRows(rows) * ALL_DAY_CHIP_HEIGHT + (shownRows(rows) - 1) * ALL_DAY_CHIP_GAP;

/** Takes how many chips each day has. */
export const allDayBandRowsFromCounts = (counts: ReadonlyMap<number, number>) =>
  shownRows(Math.max(1, ...counts.values()));

/** From this height of an hour on, its lines have room for words. */
const BOUNDARY_TEXT_FROM = 44;
export const showsBoundaryText = (hourHeight: number) => hourHeight >= BOUNDARY_TEXT_FROM;
