import type { ReactNode } from 'react';
import type { PlainDate } from '#/utils/plainDates';

export type DateBarProps = {
  numColumns: number;
  /** The first and the last of the shown days. */
  startDate: Date;
  endDate: Date;
  previous: () => void;
  next: () => void;
  /** Goes to today. */
  current: () => void;
  goToDate: (date: Date) => void;
  isWeekWindow: boolean;
  /** Whether a panel beside the calendar leaves the bar little room. */
  isNarrow?: boolean;
  isDateUnavailable?: (date: PlainDate) => boolean;
  /** Further controls in the row. */
  children?: ReactNode;
};
