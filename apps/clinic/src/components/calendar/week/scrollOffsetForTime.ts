type Options = {
  hours: number;
  minutes: number;
  minutePrecision: number;
  cellHeight: number;
  firstVisibleRow: number;
  visibleRowCount: number;
  viewportHeight: number;
  /** Whether the day begins then: what lies before it needs no room. */
  isBeginning?: boolean;
};

/** So much is seen of what lies before the beginning. */
const MINUTES_BEFORE = 30;

/** How far to scroll, so that a time stands a third down the window, or the beginning of a day near its top. */
export const scrollOffsetForTime = ({
  hours,
  minutes,
  minutePrecision,
  cellHeight,
  firstVisibleRow,
  visibleRowCount,
  viewportHeight,
  isBeginning,
}: Options) => {
  const row = Math.floor((hours * 60 + minutes) / minutePrecision) - firstVisibleRow;
  const furthest = Math.max(0, visibleRowCount * cellHeight - viewportHeight);
  const above = isBeginning ? (MINUTES_BEFORE / minutePrecision) * cellHeight : viewportHeight / 3;
  return Math.min(Math.max(0, row * cellHeight - above), furthest);
};
