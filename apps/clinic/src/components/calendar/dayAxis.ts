/** Which days the columns of a page stand for. Days may be left out between them. */
export type DayAxis = {
  /** Midnight of the first day that is covered, also if it is hidden. */
  rangeStart: Date;
  /** Midnight of the last day that is covered, also if it is hidden. */
  rangeEnd: Date;
  numColumns: number;
  /** Midnight of each column's day. */
  dates: readonly Date[];
  hidesDays: boolean;
  dateForColumn: (column: number) => Date;
  /** -1 for a day without a column. */
  columnForDate: (date: Date) => number;
  /** Counted in calendar days from `rangeStart`; null for a day without a column. */
  columnForDayOffset: (dayOffset: number) => number | null;
  previousOrigin: () => Date;
  nextOrigin: () => Date;
};
