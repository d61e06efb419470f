import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { type PlainTime, Temporal } from '#/utils/plainDates';
import { mergeIntervals } from '../intervals';
import { LAST_MINUTE, readEnd } from '../workPeriods';
import {
  type DaySchedule,
  defaultSegment,
  isTime,
  isWhole,
  newSegment,
  newSegmentId,
  OPENING_TIME,
  plainTimeToTimeString,
  type ScheduleSegment,
  type WholeSegment,
} from './scheduleWeek';

export const minuteOf = ({ hour, minute }: PlainTime) => hour * 60 + minute;

export const timeAtMinute = (minute: number) =>
  Temporal.PlainTime.from({ hour: Math.floor(minute / 60), minute: minute % 60 });

/** The end of a period as clocks show it: midnight for one that is stored with 23:59. */
export const clockAtEnd = (end: PlainTime) => timeAtMinute(readEnd(minuteOf(end)) % MINUTES_OF_DAY);
/** Reverses `clockAtEnd`: midnight becomes 23:59. */
export const endAtClock = (time: PlainTime) => timeAtMinute(minuteOf(time) || LAST_MINUTE);

/** Whether the period ends after it begins. */
export const hasLength = ({ start, end }: WholeSegment) => minuteOf(end) > minuteOf(start);

/** Whether it is a night's work that was entered as one period. No day goes beyond midnight, so it takes two. */
export const isOverMidnight = (segment: ScheduleSegment): segment is WholeSegment =>
  isWhole(segment) &&
  !hasLength(segment) &&
  minuteOf(segment.end) > 0 &&
  MINUTES_OF_DAY - minuteOf(segment.start) + minuteOf(segment.end) <= MINUTES_OF_DAY / 2;

/** A day's periods in order. Those that overlap or touch are merged, unfinished ones are left out. */
export const periodsOf = (segments: readonly ScheduleSegment[]) =>
  mergeIntervals(
    segments.filter(isWhole).map(({ id, start, end }) => ({ id, start: minuteOf(start), end: minuteOf(end) })),
  );

export const normalizeDaySegments = (segments: readonly ScheduleSegment[]): WholeSegment[] =>
  periodsOf(segments).map(({ id, start, end }) => ({ id, start: timeAtMinute(start), end: timeAtMinute(end) }));

/** The period to add after a day's last one: an hour long, after an hour's break, until midnight at most. */
export const nextSegmentDefault = (segments: readonly ScheduleSegment[]): WholeSegment => {
  const end = segments.at(-1)?.end;
  const isRoomLeft = isTime(end) && minuteOf(end) + 60 < LAST_MINUTE;
  const added = newSegment(isRoomLeft ? end.add({ hours: 1 }) : OPENING_TIME, { hours: 1 });
  return hasLength(added) ? added : { ...added, end: timeAtMinute(LAST_MINUTE) };
};

/** The first periods of a day that is opened: those of the nearest day before it that has any. */
export const periodsForNewlyOpenedDay = (days: readonly DaySchedule[], dayIndex: number): WholeSegment[] => {
  const before = [...days.slice(dayIndex + 1), ...days.slice(0, dayIndex)].reverse();
  const periods = before.map(({ segments }) => segments.filter(isWhole)).find(({ length }) => length > 0);
  return periods?.map((period) => ({ ...period, id: newSegmentId() })) ?? [defaultSegment()];
};

const textOf = (time: PlainTime | null | undefined) => (time ? plainTimeToTimeString(time) : null);

/** The same times in the same order. */
export const segmentsEqual = (one: readonly ScheduleSegment[], other: readonly ScheduleSegment[]) =>
  one.length === other.length &&
  one.every(({ start, end }, index) => {
    const match = other[index];
    return textOf(start) === textOf(match?.start) && textOf(end) === textOf(match?.end);
  });
