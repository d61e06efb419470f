import { MINUTES_OF_DAY } from '../dayTime';
import type { WeekViewProps } from '../weekView.types';

export type ShownRows = {
  /** Of a whole day. */
  numRows: number;
  first: number;
  /** The one after the last. */
  last: number;
};

/** A row of which a part is to be seen is shown whole. */
export const shownRows = ({
  minutePrecision,
  visibleTimeRange: { startMinute, endMinute } = { startMinute: 0, endMinute: MINUTES_OF_DAY },
}: Pick<WeekViewProps, 'minutePrecision' | 'visibleTimeRange'>): ShownRows => ({
  numRows: MINUTES_OF_DAY / minutePrecision,
  first: Math.floor(startMinute / minutePrecision),
  last: Math.ceil(endMinute / minutePrecision),
});
