import { MINUTES_OF_DAY } from '../dayTime';
import type { WeekViewProps } from '../weekView.types';

export type ShownRows = {
  /** The rows of a whole day. */
  numRows: number;
  first: number;
  /** The row after the last one that is shown. */
  last: number;
};

/** The rows of the visible time range. A row that lies only partly in it is shown whole. */
export const shownRows = ({
  minutePrecision,
  visibleTimeRange: { startMinute, endMinute } = { startMinute: 0, endMinute: MINUTES_OF_DAY },
}: Pick<WeekViewProps, 'minutePrecision' | 'visibleTimeRange'>): ShownRows => ({
  numRows: MINUTES_OF_DAY / minutePrecision,
  first: Math.floor(startMinute / minutePrecision),
  last: Math.ceil(endMinute / minutePrecision),
});
