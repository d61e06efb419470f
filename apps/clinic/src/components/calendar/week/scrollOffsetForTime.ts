type Options = {
  hours: number;
  minutes: number;
  minutePrecision: number;
  cellHeight: number;
  firstVisibleRow: number;
  visibleRowCount: number;
  viewportHeight: number;
  /** Whether the day begins at this time, so that the time before it needs little room. */
  isBeginning?: boolean;
};

/** How much of the time before the beginning stays visible. */
const MINUTES_BEFORE = 30;

/** The scroll offset at which a time stands a third down the viewport, or the beginning of a day near its top. */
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
