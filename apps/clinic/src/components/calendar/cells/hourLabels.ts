const HOURS_OF_DAY = 24;

/** An hour that is written beside the grid: on its line, or within the day that begins or ends there. */
export type HourLabel = { row: number; hour: number; edge?: 'top' | 'bottom' };

/** How many hours apart they are written; of an hour's height in points. */
export const hourLabelInterval = (hourHeight: number) => {
  if (hourHeight >= 20) return 1;
  return hourHeight >= 10 ? 2 : 3;
};

export type Rows = { numRows: number; firstVisibleRow: number; lastVisibleRow: number };

/** Between the edge of a day whose hour is written within it, and the next label's line. */
const ROOM_OF_EDGE = 34;

/** Between the middle of an hour's text and the line that it stands below, or above. */
const EDGE_MIDDLE = { top: 12, bottom: -12 };
/** Of the label of "now". */
const HALF_OF_NOW = 10;
/** Between the middles of both. */
const ROOM_OF_NOW = 20;

/**
 * How far the middle of the label of "now" lies below its line: it stays whole where the day begins or ends. Undefined
 * outside of the hours that are shown.
 */
export const shiftOfNow = ({ numRows, firstVisibleRow, lastVisibleRow }: Rows, hourHeight: number, now: number) => {
  const [above, below] = [firstVisibleRow, lastVisibleRow].map(
    (row) => ((row / numRows) * HOURS_OF_DAY - now / 60) * hourHeight,
  ) as [number, number];
  if (above > 0 || below < 0) return undefined;
  return Math.max(above + HALF_OF_NOW, Math.min(0, below - HALF_OF_NOW));
};

/**
 * Where a day is shortened, its first and last hour are written whatever the interval; midnight never is. The label of
 * `now`, in minutes, hides those that it touches.
 */
export const hourLabels = (rows: Rows, hourHeight: number, now?: number): HourLabel[] => {
  const { numRows, firstVisibleRow, lastVisibleRow } = rows;
  const interval = hourLabelInterval(hourHeight);
  const shift = now === undefined ? undefined : shiftOfNow(rows, hourHeight, now);
  const [first, last] = [firstVisibleRow, lastVisibleRow].map((row) => (row / numRows) * HOURS_OF_DAY) as [
    number,
    number,
  ];
  const edges = [first, last].filter((hour) => Number.isInteger(hour) && hour % HOURS_OF_DAY !== 0);
  const hasRoom = (hour: number) => edges.every((edge) => Math.abs(hour - edge) * hourHeight >= ROOM_OF_EDGE);
  return Array.from({ length: HOURS_OF_DAY }, (_, hour) => hour)
    .filter((hour) => edges.includes(hour) || (hour > first && hour < last && hour % interval === 0 && hasRoom(hour)))
    .map((hour) => ({
      row: (hour * numRows) / HOURS_OF_DAY,
      hour,
      edge: edges.includes(hour) ? (hour === first ? ('top' as const) : ('bottom' as const)) : undefined,
    }))
    .filter(({ hour, edge }) => {
      const middle = (hour - (now ?? 0) / 60) * hourHeight + (edge ? EDGE_MIDDLE[edge] : 0);
      return shift === undefined || Math.abs(middle - shift) >= ROOM_OF_NOW;
    });
};
