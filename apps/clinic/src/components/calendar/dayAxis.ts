import { addDays, startOfDay } from 'date-fns';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { type DayTime, type DayTimeRange, dateRangeToDayTimeSpan, daysFrom, lastDayOf } from './dayTime';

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
  /** Works for columns before the first and after the last too: these are the days of the neighbouring pages. */
  dateForColumn: (column: number) => Date;
  /** -1 for a day without a column. */
  columnForDate: (date: Date) => number;
  /** Counted in calendar days from `rangeStart`; null for a day without a column. */
  columnForDayOffset: (dayOffset: number) => number | null;
  previousOrigin: () => Date;
  nextOrigin: () => Date;
};

/**
 * "weeks" covers whole weeks, each from its first day on, and counts calendar days; "sliding" begins at any open day
 * and counts those that are open.
 */
export type DayAxisMode = 'weeks' | 'sliding';

/** Bit 0 stands for Sunday. */
type OpenMask = number;

const DAYS_OF_WEEK = 7;
const ALL_OPEN: OpenMask = 127;

/**
 * `addDays` alone may miss midnight: where the clock skips it, a day begins at one o'clock, and the next one must not.
 */
const dayAfter = (date: Date, days: number) => startOfDay(addDays(date, days));

const isOpen = (date: Date, openMask: OpenMask) => Boolean(openMask & (1 << date.getDay()));

const countOpen = (openMask: OpenMask) =>
  Array.from({ length: DAYS_OF_WEEK }, (_, weekday) => (openMask >> weekday) & 1).reduce((sum, bit) => sum + bit, 0);

/** The open day that comes `openDays` open days after `date`, or before it if negative. `date` must be open. */
const openDayAfter = (date: Date, openDays: number, openMask: OpenMask) => {
  const step = Math.sign(openDays);
  let found = date;
  for (let left = Math.abs(openDays); left > 0; ) {
    found = dayAfter(found, step);
    if (isOpen(found, openMask)) left--;
  }
  return found;
};

/** `date` itself where it is open, or else the next open day. */
export const snapForwardToOpenDay = (date: Date, openMask: OpenMask) => {
  const day = startOfDay(date);
  return isOpen(day, openMask) || !(openMask & ALL_OPEN) ? day : openDayAfter(day, 1, openMask);
};

export const contiguousDayAxis = (originDate: Date, numColumns: number): DayAxis => {
  const rangeStart = startOfDay(originDate);
  const dates = Array.from({ length: numColumns }, (_, column) => dayAfter(rangeStart, column));
  const dateForColumn = (column: number) => dates[column] ?? dayAfter(rangeStart, column);
  const columnForDayOffset = (offset: number) => (offset >= 0 && offset < numColumns ? offset : null);
  return {
    rangeStart,
    rangeEnd: dateForColumn(numColumns - 1),
    numColumns,
    dates,
    hidesDays: false,
    dateForColumn,
    columnForDate: (date) => columnForDayOffset(daysFrom(rangeStart, date)) ?? -1,
    columnForDayOffset,
    previousOrigin: () => dateForColumn(-numColumns),
    nextOrigin: () => dateForColumn(numColumns),
  };
};

export const dayAxisModeForColumns = (numColumns: number): DayAxisMode =>
  numColumns % DAYS_OF_WEEK === 0 ? 'weeks' : 'sliding';

/** The `mode` and `numColumns` of `openDaysAxis` that show this many open days: whole weeks where they fill them. */
export const visibleColumnsWindow = (
  numColumns: number,
  openMask: OpenMask,
): { mode: DayAxisMode; numColumns: number } => {
  const weeks = numColumns / countOpen(openMask);
  return Number.isInteger(weeks)
    ? { mode: 'weeks', numColumns: weeks * DAYS_OF_WEEK }
    : { mode: 'sliding', numColumns };
};

type OpenDays = {
  originDate: Date;
  numColumns: number;
  openMask: OpenMask;
  mode: DayAxisMode;
  weekStartsOn: Weekday;
};

/**
 * The first days of a page and of its neighbours. Closed days belong to the page of the open day before them, so that
 * pages follow each other without a gap.
 */
const coveredDays = ({ originDate, numColumns, openMask, mode, weekStartsOn }: OpenDays) => {
  if (mode === 'weeks') {
    const sinceWeekStart = (originDate.getDay() - weekStartsOn + DAYS_OF_WEEK) % DAYS_OF_WEEK;
    const first = dayAfter(originDate, -sinceWeekStart);
    return { first, next: dayAfter(first, numColumns), previous: dayAfter(first, -numColumns) };
  }
  const first = snapForwardToOpenDay(originDate, openMask);
  return {
    first,
    next: openDayAfter(first, numColumns, openMask),
    previous: openDayAfter(first, -numColumns, openMask),
  };
};

/** An axis on which only open days have columns; null where none is open. */
export const openDaysAxis = (options: OpenDays): DayAxis | null => {
  const { openMask } = options;
  if (!(openMask & ALL_OPEN)) return null;
  const { first, next, previous } = coveredDays(options);
  const covered = Array.from({ length: daysFrom(first, next) }, (_, offset) => dayAfter(first, offset));
  const dates = covered.filter((date) => isOpen(date, openMask));
  const [firstShown, lastShown] = [dates[0], dates.at(-1)];
  if (!firstShown || !lastShown) return null;
  const columns = new Map(dates.map((date, column) => [daysFrom(first, date), column]));
  const columnForDayOffset = (offset: number) => columns.get(offset) ?? null;
  return {
    rangeStart: first,
    rangeEnd: dayAfter(next, -1),
    numColumns: dates.length,
    dates,
    hidesDays: dates.length < covered.length,
    dateForColumn: (column) =>
      dates[column] ??
      (column < 0
        ? openDayAfter(firstShown, column, openMask)
        : openDayAfter(lastShown, column - dates.length + 1, openMask)),
    columnForDate: (date) => columnForDayOffset(daysFrom(first, date)) ?? -1,
    columnForDayOffset,
    previousOrigin: () => previous,
    nextOrigin: () => next,
  };
};

/**
 * The moment at which the clocks of a day show a time. One that they skip in spring is moved on by the skipped hour.
 */
const atWallClock = (day: Date, { hours, minutes }: DayTime) =>
  new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes);

export const dayTimeToDate = (axis: DayAxis, dayTime: DayTime) => atWallClock(axis.dateForColumn(dayTime.day), dayTime);

export const resolveSpanDates = (axis: DayAxis, { start, end }: DayTimeRange) => {
  const firstDay = axis.dateForColumn(start.day);
  return {
    startDate: atWallClock(firstDay, start),
    endDate: atWallClock(dayAfter(firstDay, end.day - start.day), end),
  };
};

/**
 * Converts a range whose days are counted from `rangeStart` into one whose days are columns. It begins in the first
 * column that it reaches, with negative hours if it began on a hidden day before. Null if all its days are hidden.
 */
export const anchorToColumns = (axis: DayAxis, range: DayTimeRange): DayTimeRange | null => {
  if (!axis.hidesDays) return range;
  const { start, end } = range;
  const last = lastDayOf(range);
  for (let day = start.day; day <= last; day++) {
    const column = axis.columnForDayOffset(day);
    if (column === null) continue;
    return {
      start: { ...start, day: column, hours: start.hours - (day - start.day) * 24 },
      end: { ...end, day: column + end.day - day },
    };
  }
  return null;
};

/** The columns and times of a range; null if all its days are hidden. */
export const spanForDateRange = (axis: DayAxis, startDate: Date, endDate: Date) =>
  anchorToColumns(axis, dateRangeToDayTimeSpan(axis.rangeStart, startDate, endDate));
