import { differenceInCalendarDays } from 'date-fns';
import { anchorToColumns, type DayAxis } from '../../../components/calendar/dayAxis';
import { type DayTimeRange, firstDayOf, lastDayOf } from '../../../components/calendar/dayTime';

/** The hidden days of the page on which something lies, counted from the first covered one. */
const hiddenDaysOf = (axis: DayAxis, range: DayTimeRange) => {
  if (!axis.hidesDays) return [];
  const first = Math.max(0, firstDayOf(range));
  const last = Math.min(lastDayOf(range), differenceInCalendarDays(axis.rangeEnd, axis.rangeStart));
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, at) => first + at).filter(
    (day) => axis.columnForDayOffset(day) === null,
  );
};

/** A span whose days are counted from the first covered one, in columns; null if all its days are hidden. */
export const reanchorSpanToAxis = <Span extends DayTimeRange>(span: Span, axis: DayAxis) => {
  const range = anchorToColumns(axis, span);
  const hiddenDayOffsets = hiddenDaysOf(axis, span);
  return {
    span: range && (axis.hidesDays ? { ...span, ...range } : span),
    touchesHiddenDay: hiddenDayOffsets.length > 0,
    hiddenDayOffsets,
  };
};

/** The same for where a span was dragged to, which is in columns already. */
export const hiddenDayOffsetsForOverride = ({ start, end }: DayTimeRange, axis: DayAxis) => {
  const day = differenceInCalendarDays(axis.dateForColumn(start.day), axis.rangeStart);
  return hiddenDaysOf(axis, { start: { ...start, day }, end: { ...end, day: day + end.day - start.day } });
};
