import { DAY_MS } from '@quorvelane/domain/durations';

/** A wall-clock time; `day` is counted from the first shown day. Hours and minutes may exceed their usual range. */
export type DayTime = { day: number; hours: number; minutes: number };

/** An item of the calendar. `end` is the first moment after it. */
export type DayTimeSpan<Meta = unknown> = {
  /** Absent while the item is being created. */
  id?: string;
  /**
   * `day` is a column of the page. An item that began on a hidden day has negative hours in the first column it
   * reaches.
   */
  start: DayTime;
  /** `end.day - start.day` are calendar days, hidden ones counted. */
  end: DayTime;
  meta?: Meta;
  /** Only while the item is being created: the user drew its length, which otherwise is the default of a press. */
  isDrawn?: boolean;
  /** Only while the item is being created: the key of its fixed lane. */
  lane?: string;
};

export type DayTimeRange = Pick<DayTimeSpan, 'start' | 'end'>;

/** A day's minutes by the clock on the wall, also when summer time begins or ends. */
export const MINUTES_OF_DAY = 1440;

export const minuteOfDay = ({ hours, minutes }: DayTime) => hours * 60 + minutes;

/** Minutes since the midnight of day 0. */
export const absoluteMinute = (time: DayTime) => time.day * MINUTES_OF_DAY + minuteOfDay(time);

export const firstDayOf = ({ start }: DayTimeRange) => Math.floor(absoluteMinute(start) / MINUTES_OF_DAY);

/** A range that ends at midnight does not reach into the day that begins then. */
export const lastDayOf = (range: DayTimeRange) =>
  Math.max(firstDayOf(range), Math.ceil(absoluteMinute(range.end) / MINUTES_OF_DAY) - 1);

export const dayTimeAt = (day: number, minute: number): DayTime => ({
  day,
  hours: Math.floor(minute / 60),
  minutes: minute - Math.floor(minute / 60) * 60,
});

/** Moves a range to another start. It stays as long by the clock on the wall. */
export const beginAt = <Range extends DayTimeRange>(range: Range, start: DayTime): Range => ({
  ...range,
  start,
  end: dayTimeAt(
    range.end.day + start.day - range.start.day,
    minuteOfDay(range.end) + minuteOfDay(start) - minuteOfDay(range.start),
  ),
});

const dayNumber = (moment: Date) => Date.UTC(moment.getFullYear(), moment.getMonth(), moment.getDate()) / DAY_MS;

/**
 * Calendar days from one moment to another. A page asks for them by the thousand, and date-fns makes a dozen objects
 * each time, which the engine has to clear away while pages turn.
 */
export const daysFrom = (origin: Date, moment: Date) => dayNumber(moment) - dayNumber(origin);

const toDayTime = (origin: Date, moment: Date): DayTime => ({
  day: daysFrom(origin, moment),
  hours: moment.getHours(),
  minutes: moment.getMinutes(),
});

/** The wall-clock times of a range; days are counted from `origin`. */
export const dateRangeToDayTimeSpan = (origin: Date, start: Date, end: Date): DayTimeRange => ({
  start: toDayTime(origin, start),
  end: toDayTime(origin, end),
});
