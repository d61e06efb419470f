import { differenceInCalendarDays } from 'date-fns';
import { anchorToColumns, type DayAxis } from '#/components/calendar/dayAxis';
import { type DayTimeRange, firstDayOf, lastDayOf } from '#/components/calendar/dayTime';

/** The page's hidden days on which a range lies, counted from the first covered day. */
const hiddenDaysOf = (axis: DayAxis, range: DayTimeRange) => {
  if (!axis.hidesDays) return [];
  const first = Math.max(0, firstDayOf(range));
  const last = Math.min(lastDayOf(range), differenceInCalendarDays(axis.rangeEnd, axis.rangeStart));
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, at) => first + at).filter(
    (day) => axis.columnForDayOffset(day) === null,
  );
};

/** Converts a span from days since the first covered one into columns; `span` is null if all its days are hidden. */
export const reanchorSpanToAxis = <Span extends DayTimeRange>(span: Span, axis: DayAxis) => {
  const range = anchorToColumns(axis, span);
  return {
    span: range && (axis.hidesDays ? { ...span, ...range } : span),
    hiddenDayOffsets: hiddenDaysOf(axis, span),
  };
};
