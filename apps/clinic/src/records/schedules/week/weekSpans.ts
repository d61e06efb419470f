import {
  absoluteMinute,
  type DayTimeRange,
  type DayTimeSpan,
  dayTimeAt,
  MINUTES_OF_DAY,
  minuteOfDay,
} from '../../../components/calendar/dayTime';
import { LAST_MINUTE, readEnd } from '../workPeriods';
import { hasLength, minuteOf, normalizeDaySegments, timeAtMinute } from './daySegments';
import { type DaySchedule, isWhole, newSegmentId, type ScheduleFormValues, type WholeSegment } from './scheduleWeek';

export type PeriodSpan = DayTimeSpan<Record<string, never>>;

const withinDay = (minute: number) => Math.min(Math.max(minute, 0), MINUTES_OF_DAY);

/** The end of the day is the next one's midnight. */
const rangeOf = (day: number, start: number, end: number): DayTimeRange => ({
  start: dayTimeAt(day, start),
  end: end === MINUTES_OF_DAY ? dayTimeAt(day + 1, 0) : dayTimeAt(day, end),
});

/** The week's periods as blocks; the columns are those of `DAY_ORDER`. */
export const formValuesToSpans = ({ days }: ScheduleFormValues): PeriodSpan[] =>
  days.flatMap(({ segments }, day) =>
    segments
      .filter((segment): segment is WholeSegment => isWhole(segment) && hasLength(segment))
      .map(({ id, start, end }) => ({ id, ...rangeOf(day, minuteOf(start), readEnd(minuteOf(end))), meta: {} })),
  );

/** What of it lies in one day. */
export const clampSpanToDay = ({ start, end }: DayTimeRange, day: number): DayTimeRange | null => {
  const [from = 0, to = 0] = [start, end].map((time) => withinDay(absoluteMinute(time) - day * MINUTES_OF_DAY));
  return to > from ? rangeOf(day, from, to) : null;
};

/** The period that a block stands for, as far as it lies in the day on which it begins. */
export const spanToSegment = ({ id, ...span }: DayTimeSpan): WholeSegment | null => {
  const part = clampSpanToDay(span, span.start.day);
  if (!part) return null;
  const end = part.end.day > span.start.day ? LAST_MINUTE : minuteOfDay(part.end);
  return { id: id ?? newSegmentId(), start: timeAtMinute(minuteOfDay(part.start)), end: timeAtMinute(end) };
};

/** The periods of a day from the blocks that begin on it. */
export const spansToDaySegments = (spans: readonly DayTimeSpan[], day: number): WholeSegment[] =>
  normalizeDaySegments(spans.filter(({ start }) => start.day === day).flatMap((span) => spanToSegment(span) ?? []));

/** For each row of the grid, whether a period runs when it begins. */
export const openRowsByDay = (days: readonly DaySchedule[], minutesPerRow: number): boolean[][] =>
  days.map(({ segments }) => {
    const periods = normalizeDaySegments(segments).map(({ start, end }) => ({
      start: minuteOf(start),
      end: minuteOf(end),
    }));
    return Array.from({ length: Math.ceil(MINUTES_OF_DAY / minutesPerRow) }, (_, row) =>
      periods.some(({ start, end }) => start <= row * minutesPerRow && row * minutesPerRow < end),
    );
  });
