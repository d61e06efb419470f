import { type PlainDate, plainDateToDate, Temporal } from '#/utils/plainDates';

export type PeriodType = 'day' | 'week' | 'month' | 'year' | 'all';
/** `count` days, weeks, months or years, from the first to the last day; "all" has neither. */
export type PeriodRange = { type: PeriodType; count: number; start: PlainDate | null; end: PlainDate | null };
export type PeriodLimits = { minStart?: PlainDate; maxStart?: PlainDate; minEnd?: PlainDate; maxEnd?: PlainDate };
/** The instants of a period, both included; null where it has no bound. */
export type DateRange = { start: Date | null; end: Date | null };

type Unit = Exclude<PeriodType, 'all'>;

export const ALL_TIME: PeriodRange = { type: 'all', count: 1, start: null, end: null };

const isBefore = (one: PlainDate, other: PlainDate | undefined) =>
  other !== undefined && Temporal.PlainDate.compare(one, other) < 0;
const isAfter = (one: PlainDate, other: PlainDate | undefined) =>
  other !== undefined && Temporal.PlainDate.compare(one, other) > 0;

const span = (unit: Unit, count: number) => ({ [`${unit}s`]: count });

const STARTS: Record<Unit, (day: PlainDate) => PlainDate> = {
  day: (day) => day,
  // Weeks begin on Saturday, the sixth day of an ISO week.
  week: (day) => day.subtract({ days: (day.dayOfWeek + 1) % 7 }),
  month: (day) => day.with({ day: 1 }),
  year: (day) => day.with({ month: 1, day: 1 }),
};
export const startOf = (unit: Unit, day: PlainDate) => STARTS[unit](day);
export const endOf = (unit: Unit, day: PlainDate) => startOf(unit, day).add(span(unit, 1)).subtract({ days: 1 });

/** How many units lie between the two days, the begun one included. */
const countOf = (unit: Unit, start: PlainDate, end: PlainDate) =>
  start.until(end, { largestUnit: unit })[`${unit}s`] + 1;

/** The period of `count` units that begins with the anchor's. Where it would end after `maxEnd`, it ends there. */
export const createRangeForPeriod = (
  type: PeriodType,
  count: number,
  anchor: PlainDate = Temporal.Now.plainDateISO(),
  { minStart, maxStart, minEnd, maxEnd }: PeriodLimits = {},
): PeriodRange => {
  if (type === 'all') return ALL_TIME;
  let start = startOf(type, anchor);
  let end = endOf(type, anchor.add(span(type, count - 1)));
  if (maxEnd && isAfter(end, maxEnd)) {
    end = maxEnd;
    start = startOf(type, maxEnd.subtract(span(type, count - 1)));
  }
  if (minStart && isBefore(start, minStart)) start = minStart;
  if (maxStart && isAfter(start, maxStart)) start = maxStart;
  if (minEnd && isBefore(end, minEnd)) end = minEnd;
  return { type, count, start, end };
};

const move = (range: PeriodRange, direction: 1 | -1, limits: PeriodLimits = {}): PeriodRange | null => {
  const { type, count, start, end } = range;
  if (type === 'all' || !start || !end) return range;
  const step = span(type, direction * (type === 'day' ? countOf('day', start, end) : count));
  const moved = { ...range, start: start.add(step), end: endOf(type, end.add(step)) };
  const isForbidden =
    isBefore(moved.start, limits.minStart) ||
    isAfter(moved.start, limits.maxStart) ||
    isBefore(moved.end, limits.minEnd) ||
    isAfter(moved.end, limits.maxEnd);
  return isForbidden ? null : moved;
};

/** The period before this one; null where the limits forbid it. "All time" is returned as it is. */
export const getPreviousPeriod = (range: PeriodRange, limits?: PeriodLimits) => move(range, -1, limits);
export const getNextPeriod = (range: PeriodRange, limits?: PeriodLimits) => move(range, 1, limits);

/** Which choice, as 3 months, consists of these days. */
export const detectPeriodFromRange = (
  start: PlainDate | null,
  end: PlainDate | null,
): Pick<PeriodRange, 'type' | 'count'> => {
  if (!start || !end) return { type: 'all', count: 1 };
  const units = ['year', 'month', 'week'] as const;
  const type = units.find((unit) => start.equals(startOf(unit, start)) && end.equals(endOf(unit, end))) ?? 'day';
  return { type, count: countOf(type, start, end) };
};

/** The instants from the start of the first day to the end of the last, in local time. */
export const rangeToDateRange = ({ start, end }: Pick<PeriodRange, 'start' | 'end'>): DateRange => ({
  start: start && plainDateToDate(start),
  end: end && new Date(plainDateToDate(end.add({ days: 1 })).getTime() - 1),
});
