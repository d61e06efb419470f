/*
 * Turns the counts of a page's hidden items into three texts: the hours before and after work are
 * counted here from the page's spans, while the counts for hidden days come from the caller.
 */
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { formatHiddenDaySummary, type HiddenDayCounts, type SummaryFormat } from './hiddenCounts';
import type { VisibleTimeRange } from './hiddenTime';
import { countOffHours } from './timeMarkers';

/** Texts that count the shown page's hidden items; null where there are none. */
export type HiddenItems = { beforeWork: string | null; afterWork: string | null; onOffDays: string | null };

export const hiddenItemsOf = (
  spans: readonly CalendarItemSpan[],
  range: VisibleTimeRange | undefined,
  onHiddenDays: HiddenDayCounts,
  format: SummaryFormat,
): HiddenItems => {
  // Without a range no hours are hidden, so both off-hours texts are null.
  const offHours = range && countOffHours(spans, range);
  return {
    beforeWork: offHours ? formatHiddenDaySummary(offHours.above, format) : null,
    afterWork: offHours ? formatHiddenDaySummary(offHours.below, format) : null,
    onOffDays: formatHiddenDaySummary(onHiddenDays, format),
  };
};
