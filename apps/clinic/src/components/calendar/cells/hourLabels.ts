const HOURS_OF_DAY = 24;

/**
 * An hour that is written beside the grid, centred on its line. With an `edge` it begins or ends the shown hours, and
 * stands below or above its line.
 */
export type HourLabel = { row: number; hour: number; edge?: 'top' | 'bottom' };

/** Every how many hours a label is written. `hourHeight` is in points. */
export const hourLabelInterval = (hourHeight: number) => {
  if (hourHeight >= 20) return 1;
  return hourHeight >= 10 ? 2 : 3;
};

type Rows = { numRows: number; firstVisibleRow: number; lastVisibleRow: number };

/** The least distance between the line of an `edge` label and that of the next hour. */
const ROOM_OF_EDGE = 34;

/** How far the middle of an `edge` label lies below the hour's line. */
const EDGE_MIDDLE = { top: 12, bottom: -12 };
/** Half of the height of the current time's label. */
const HALF_OF_NOW = 10;
/** An hour whose middle is nearer to that of the current time's label is hidden. */
const ROOM_OF_NOW = 20;

/**
 * How far the middle of the current time's label lies below its line: near the first and the last shown hour it is
 * shifted, so that it isn't cut off. Undefined while the current time is outside of the shown hours.
 */
export const shiftOfNow = ({ numRows, firstVisibleRow, lastVisibleRow }: Rows, hourHeight: number, now: number) => {
  const [above, below] = [firstVisibleRow, lastVisibleRow].map(
    (row) => ((row / numRows) * HOURS_OF_DAY - now / 60) * hourHeight,
  ) as [number, number];
  if (above > 0 || below < 0) return undefined;
  return Math.max(above + HALF_OF_NOW, Math.min(0, below - HALF_OF_NOW));
};

/**
 * The hours to label. The first and the last shown hour are labelled whatever the interval, but never midnight. The
 * label of the current time, `now` in minutes, hides those that it would touch.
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
