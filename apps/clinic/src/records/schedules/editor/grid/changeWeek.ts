import type { DayTimeSpan } from '../../../../components/calendar/dayTime';
import { segmentsEqual } from '../../week/daySegments';
import { type DaySchedule, dayOf } from '../../week/scheduleWeek';
import { formValuesToSpans, spansToDaySegments, spanToSegment } from '../../week/weekSpans';

type Change = {
  /** The period that goes, or is somewhere else now. */
  id?: string;
  /** What comes, by the days on which it begins. */
  spans?: readonly DayTimeSpan[];
};

/** The week after one act of the hand. Days that it didn't reach stay the same objects, and so does a week without any change. */
export const changeWeek = (days: DaySchedule[], { id, spans = [] }: Change): DaySchedule[] => {
  if (!spans.every(spanToSegment)) return days;
  const drawn = formValuesToSpans({ days });
  const changed = days.map((day, column) => {
    const coming = spans.filter(({ start }) => start.day === column);
    const isLeft = drawn.some((span) => span.id === id && span.start.day === column);
    if (!isLeft && coming.length === 0) return day;
    const segments = spansToDaySegments([...drawn.filter((span) => span.id !== id), ...coming], column);
    return segmentsEqual(segments, day.segments) ? day : dayOf(day.day, segments);
  });
  return changed.some((day, column) => day !== days[column]) ? changed : days;
};
