import type { DayAxis } from '#/components/calendar/dayAxis';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import type { OffDayMarker } from '../background/OffDayAffordanceOverlay';
import type { OffHoursMarker } from '../background/OffHoursAffordanceOverlay';
import { hiddenDayItemKind, isAllDayCalendarItem } from '../items/calendarItemKinds';
import {
  EMPTY_HIDDEN_DAY_COUNTS,
  formatHiddenDaySummary,
  type HiddenDayCounts,
  type SummaryFormat,
} from './hiddenCounts';
import { type HiddenDayGap, hiddenOffHoursSides, offDayRuns, type VisibleTimeRange } from './hiddenTime';

const SHOW_OFF_DAYS = 'إظهار أيام العطلة';
const HIDE_OFF_DAYS = 'إخفاء أيام العطلة';
const SHOW_OFF_HOURS = 'إظهار الساعات خارج أوقات الدوام';

/** Adds the number of hidden items to a button's label. */
const withSummary = (label: string, counts: HiddenDayCounts, format: SummaryFormat) => {
  const summary = formatHiddenDaySummary(counts, format);
  return summary ? `${label} (${summary})` : label;
};

export type CountedGap = HiddenDayGap & { counts: HiddenDayCounts };

/** Buttons that show hidden days, on both sides of each gap. */
const expandMarkers = (gaps: readonly CountedGap[], numColumns: number, format: SummaryFormat) =>
  gaps.flatMap(({ beforeColumn, counts }) => {
    const halves = (['start', 'end'] as const).filter((half) => beforeColumn !== (half === 'start' ? 0 : numColumns));
    return halves.map((half): OffDayMarker => {
      const place = `expand-${beforeColumn}-${half}`;
      return {
        key: place,
        atColumn: beforeColumn,
        direction: 'expand',
        label: withSummary(SHOW_OFF_DAYS, counts, format),
        testID: `calendar-hidden-days-${place}`,
        highlightColumns: gaps.map((gap) => gap.beforeColumn),
        half,
      };
    });
  });

/** Buttons that hide non-working days, at the inner edges of each run of them. */
const foldMarkers = (axis: DayAxis, openMask: number) => {
  const edges = offDayRuns(axis, openMask).flatMap((run) => run.edges);
  return edges.map(
    (column, at): OffDayMarker => ({
      key: `fold-${column}`,
      atColumn: column,
      direction: 'fold',
      label: HIDE_OFF_DAYS,
      testID: `calendar-off-day-fold-${column}`,
      highlightColumns: edges,
      half: at % 2 === 0 ? 'end' : 'start',
    }),
  );
};

/** The buttons that show and hide days. Null for `openMask` means that no days can be hidden. */
export const offDayMarkersOf = (
  axis: DayAxis,
  gaps: readonly CountedGap[],
  openMask: number | null,
  format: SummaryFormat,
) => [...expandMarkers(gaps, axis.numColumns, format), ...(openMask === null ? [] : foldMarkers(axis, openMask))];

/** Counts the items before and after the shown hours. */
export const countOffHours = (spans: readonly CalendarItemSpan[], range: VisibleTimeRange) => {
  const above = { ...EMPTY_HIDDEN_DAY_COUNTS };
  const below = { ...EMPTY_HIDDEN_DAY_COUNTS };
  for (const span of spans) {
    // All-day items are always visible, above the hours.
    if (isAllDayCalendarItem(span)) continue;
    const kind = hiddenDayItemKind(span.meta);
    const sides = hiddenOffHoursSides(span, range);
    if (sides.above) above[kind]++;
    if (sides.below) below[kind]++;
  }
  return { above, below };
};

/** Buttons at the edges of the shown hours that show the hidden ones. */
export const offHoursMarkersOf = (
  spans: readonly CalendarItemSpan[],
  range: VisibleTimeRange | undefined,
  format: SummaryFormat,
): OffHoursMarker[] => {
  if (!range) return [];
  const { above, below } = countOffHours(spans, range);
  const markerAt = (edge: OffHoursMarker['edge'], counts: HiddenDayCounts): OffHoursMarker => ({
    edge,
    label: withSummary(SHOW_OFF_HOURS, counts, format),
    testID: `calendar-hidden-hours-expand-${edge}`,
  });
  return [
    ...(range.startMinute > 0 ? [markerAt('top', above)] : []),
    ...(range.endMinute < MINUTES_OF_DAY ? [markerAt('bottom', below)] : []),
  ];
};
