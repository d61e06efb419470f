import type { ReactNode } from 'react';
import type { PlainDate } from '#/utils/plainDates';

export type DateBarProps = {
  numColumns: number;
  /** The first and the last of the shown days. */
  startDate: Date;
  endDate: Date;
  previous: () => void;
  next: () => void;
  /** Shows today. */
  current: () => void;
  goToDate: (date: Date) => void;
  isWeekWindow: boolean;
  /** A panel leaves it little room. */
  isNarrow?: boolean;
  isDateUnavailable?: (date: PlainDate) => boolean;
  /** What else stands in the row. */
  children?: ReactNode;
};
