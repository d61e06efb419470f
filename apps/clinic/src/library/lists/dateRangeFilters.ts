import { type PlainDate, plainDateFromStored, plainDateToDate } from '#/utils/plainDates';

type Days = { start: PlainDate; end: PlainDate };
/** The instants at which the first and the last day begin. */
type Dated = { startDate: string | null; endDate: string | null };

/** The days that narrow a list; null unless both ends are set. */
export const dateRangeFromState = ({ startDate, endDate }: Dated): Days | null => {
  const [start, end] = [plainDateFromStored(startDate), plainDateFromStored(endDate)];
  return start && end && { start, end };
};

export const datePatch = (range: Days | null): Dated => ({
  startDate: range && plainDateToDate(range.start).toISOString(),
  endDate: range && plainDateToDate(range.end).toISOString(),
});
