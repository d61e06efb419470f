import { ALL_DAY_CHIP_GAP } from '#/components/calendar/cells/gridLook';

/** The measures of one day in the all-day row, in points. */
export type AllDayBandGeometry = {
  cellWidth: number;
  /** The padding of both sides together. */
  padding: number;
  minChipWidth: number;
  chipGap: number;
  /** The width of the add button, and of the button that counts the items without room. Both stand in the last row. */
  buttonWidth: number;
};

/** How many chips fit into `rows`, the last of which also has `buttons`. */
export const allDayBandCapacity = (
  { cellWidth, padding, minChipWidth, chipGap, buttonWidth }: AllDayBandGeometry,
  rows: number,
  buttons: number,
): number => {
  const room = Math.max(0, cellWidth - padding);
  const chipsIn = (width: number) => Math.floor((width + chipGap) / (minChipWidth + chipGap));
  const fullRow = Math.max(1, chipsIn(room));
  const lastRow = Math.max(0, chipsIn(room - buttons * (buttonWidth + chipGap)));
  return (Math.max(1, rows) - 1) * fullRow + lastRow;
};

export const allDayRowsNeeded = (
  geometry: AllDayBandGeometry,
  count: number,
  hasAddButton: boolean,
  maxRows: number,
): number => {
  let rows = 1;
  while (rows < maxRows && allDayBandCapacity(geometry, rows, Number(hasAddButton)) < count) rows++;
  return rows;
};

/** How many chips are shown, and how many are only counted by a button. */
export const allDayVisibleCount = (
  geometry: AllDayBandGeometry,
  count: number,
  rows: number,
  hasAddButton: boolean,
): { visible: number; overflow: number } => {
  const buttons = Number(hasAddButton);
  if (count <= allDayBandCapacity(geometry, rows, buttons)) return { visible: count, overflow: 0 };
  const visible = Math.max(1, allDayBandCapacity(geometry, rows, buttons + 1));
  return { visible, overflow: count - visible };
};

const PADDING = 4;
const BUTTON_WIDTH = 28;
const USUAL_CHIP_WIDTH = 100;

/**
 * In a narrow day chips stand below each other, and leave half of the last row to the buttons: to both, or only to the
 * one that counts. A phone's week has no room for buttons beside a chip.
 */
export const allDayBandGeometry = (cellWidth: number): AllDayBandGeometry & { hasRoomForAddButton: boolean } => {
  const room = Math.floor(cellWidth - PADDING);
  const slot = BUTTON_WIDTH + ALL_DAY_CHIP_GAP;
  const buttons = Math.min(2, Math.floor(room / 2 / slot));
  return {
    cellWidth,
    padding: PADDING,
    minChipWidth: Math.min(USUAL_CHIP_WIDTH, room - buttons * slot),
    chipGap: ALL_DAY_CHIP_GAP,
    buttonWidth: BUTTON_WIDTH,
    hasRoomForAddButton: buttons === 2,
  };
};
