import {
  absoluteMinute,
  type DayTimeSpan,
  dayTimeAt,
  MINUTES_OF_DAY,
  minuteOfDay,
} from '#/components/calendar/dayTime';
import { LAST_MINUTE, readEnd } from '../workPeriods';
import { hasLength, minuteOf, normalizeDaySegments, timeAtMinute } from './daySegments';
import { isWhole, newSegmentId, type ScheduleFormValues, type WholeSegment } from './scheduleWeek';

export type PeriodSpan = DayTimeSpan<Record<string, never>>;

/** The end of a day is midnight of the next one. */
const dayTimeIn = (day: number, minute: number) =>
  minute === MINUTES_OF_DAY ? dayTimeAt(day + 1, 0) : dayTimeAt(day, minute);

/** The week's periods as blocks; the columns are those of `DAY_ORDER`. */
export const formValuesToSpans = ({ days }: ScheduleFormValues): PeriodSpan[] =>
  days.flatMap(({ segments }, day) =>
    segments
      .filter((segment): segment is WholeSegment => isWhole(segment) && hasLength(segment))
      .map(({ id, start, end }) => ({
        id,
        start: dayTimeIn(day, minuteOf(start)),
        end: dayTimeIn(day, readEnd(minuteOf(end))),
        meta: {},
      })),
  );

/** The period that a block stands for, as far as it lies in the day on which it begins. */
export const spanToSegment = ({ id, start, end }: DayTimeSpan): WholeSegment | null => {
  const from = Math.max(minuteOfDay(start), 0);
  const to = Math.min(absoluteMinute(end) - start.day * MINUTES_OF_DAY, LAST_MINUTE);
  return to > from ? { id: id ?? newSegmentId(), start: timeAtMinute(from), end: timeAtMinute(to) } : null;
};

/** The periods of a day from the blocks that begin on it. */
export const spansToDaySegments = (spans: readonly DayTimeSpan[], day: number): WholeSegment[] =>
  normalizeDaySegments(spans.filter(({ start }) => start.day === day).flatMap((span) => spanToSegment(span) ?? []));
