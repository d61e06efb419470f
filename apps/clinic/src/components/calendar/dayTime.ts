import { DAY_MS } from '@quorvelane/domain/durations';

/** A wall-clock time, some days after the first one that is shown. Sums may leave hours and minutes out of their range. */
export type DayTime = { day: number; hours: number; minutes: number };

/** What a calendar draws and moves; `end` is the first moment after it. */
export type DayTimeSpan<Meta = unknown> = {
  /** Absent while it is being made. */
  id?: string;
  /** `day` is a column of the page. What began on a hidden day has negative hours in the first column that it reaches. */
  start: DayTime;
  /** `end.day - start.day` are calendar days, hidden ones counted. */
  end: DayTime;
  meta?: Meta;
  /** While it is being made: its length was drawn, and doesn't just follow from a press. */
  isDrawn?: boolean;
  /** While it is being made: the key of the fixed lane in which it lies. */
  lane?: string;
};

export type DayTimeRange = Pick<DayTimeSpan, 'start' | 'end'>;

/** Of every day on the wall, also when the clocks change. */
export const MINUTES_OF_DAY = 1440;

/** Since the day's midnight. */
export const minuteOfDay = ({ hours, minutes }: DayTime) => hours * 60 + minutes;

/** Since the midnight of day 0. */
export const absoluteMinute = (time: DayTime) => time.day * MINUTES_OF_DAY + minuteOfDay(time);

export const firstDayOf = ({ start }: DayTimeRange) => Math.floor(absoluteMinute(start) / MINUTES_OF_DAY);

/** What ends at midnight does not reach into the day that begins then. */
export const lastDayOf = (range: DayTimeRange) =>
  Math.max(firstDayOf(range), Math.ceil(absoluteMinute(range.end) / MINUTES_OF_DAY) - 1);

export const dayTimeAt = (day: number, minute: number): DayTime => ({
  day,
  hours: Math.floor(minute / 60),
  minutes: minute - Math.floor(minute / 60) * 60,
});

/** The same from another time on: it lasts as long by the clocks on the wall. */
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
 * Calendar days from one moment to another. A page asks for them by the thousand, and date-fns makes a dozen objects each
 * time, which the engine has to clear away while pages turn.
 */
export const daysFrom = (origin: Date, moment: Date) => dayNumber(moment) - dayNumber(origin);

const toDayTime = (origin: Date, moment: Date): DayTime => ({
  day: daysFrom(origin, moment),
  hours: moment.getHours(),
  minutes: moment.getMinutes(),
});

/** What the clocks on the wall show from one moment to another; days are counted from that of `origin`. */
export const dateRangeToDayTimeSpan = (origin: Date, start: Date, end: Date): DayTimeRange => ({
  start: toDayTime(origin, start),
  end: toDayTime(origin, end),
});
