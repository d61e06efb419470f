type Options = {
  hours: number;
  minutes: number;
  minutePrecision: number;
  cellHeight: number;
  firstVisibleRow: number;
  visibleRowCount: number;
  viewportHeight: number;
};

/** How far to scroll, so that a time stands a third down the window. */
export const scrollOffsetForTime = ({
  hours,
  minutes,
  minutePrecision,
  cellHeight,
  firstVisibleRow,
  visibleRowCount,
  viewportHeight,
}: Options) => {
  const row = Math.floor((hours * 60 + minutes) / minutePrecision) - firstVisibleRow;
  const furthest = Math.max(0, visibleRowCount * cellHeight - viewportHeight);
  return Math.min(Math.max(0, row * cellHeight - viewportHeight / 3), furthest);
};
