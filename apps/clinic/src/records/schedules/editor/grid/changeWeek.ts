import { type DayTimeSpan, minuteOfDay } from '#/components/calendar/dayTime';
import { minuteOf, segmentsEqual } from '#/records/schedules/week/daySegments';
import { type DaySchedule, dayScheduleOf, type WholeSegment } from '#/records/schedules/week/scheduleWeek';
import { formValuesToSpans, spansToDaySegments, spanToSegment } from '#/records/schedules/week/weekSpans';

type Change = {
  /** The period that is deleted, or replaced by `spans`. */
  id?: string;
  /** The new periods, each on the day on which it begins. */
  spans?: readonly DayTimeSpan[];
};

const holds = ({ start, end }: WholeSegment, time: number) => minuteOf(start) <= time && time < minuteOf(end);

/** Applies one change in the grid. Unchanged days stay the same objects, and so does an unchanged week. */
export const changeWeek = (days: DaySchedule[], { id, spans = [] }: Change): DaySchedule[] => {
  const drawn = formValuesToSpans({ days });
  // A colleague's hours may have replaced the period while it was dragged.
  const isGone = id !== undefined && !drawn.some((span) => span.id === id);
  if (isGone || !spans.every(spanToSegment)) return days;
  const changed = days.map((day, column) => {
    const coming = spans.filter(({ start }) => start.day === column);
    const isFormerDay = drawn.some((span) => span.id === id && span.start.day === column);
    if (!isFormerDay && coming.length === 0) return day;
    const segments = spansToDaySegments([...drawn.filter((span) => span.id !== id), ...coming], column);
    if (segmentsEqual(segments, day.segments)) return day;
    // A period that was merged with the dragged one gets its id, so that dragging can go on.
    const isDragged = (segment: WholeSegment) => coming.some(({ start }) => holds(segment, minuteOfDay(start)));
    return dayScheduleOf(
      day.day,
      segments.map((segment) => (id && isDragged(segment) ? { ...segment, id } : segment)),
    );
  });
  return changed.some((day, column) => day !== days[column]) ? changed : days;
};
