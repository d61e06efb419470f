const HOURS_OF_DAY = 24;

/** An hour that is written beside the grid: on its line, or within the day that begins or ends there. */
export type HourLabel = { row: number; hour: number; edge?: 'top' | 'bottom' };

/** How many hours apart they are written; of an hour's height in points. */
export const hourLabelInterval = (hourHeight: number) => {
  if (hourHeight >= 20) return 1;
  return hourHeight >= 10 ? 2 : 3;
};

type Rows = { numRows: number; firstVisibleRow: number; lastVisibleRow: number };

/** Between the edge of a day whose hour is written within it, and the next label's line. */
const ROOM_OF_EDGE = 34;

/** Where a day is shortened, its first and last hour are written whatever the interval; midnight never is. */
export const hourLabels = ({ numRows, firstVisibleRow, lastVisibleRow }: Rows, hourHeight: number): HourLabel[] => {
  const interval = hourLabelInterval(hourHeight);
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
      edge: edges.includes(hour) ? (hour === first ? 'top' : 'bottom') : undefined,
    }));
};
