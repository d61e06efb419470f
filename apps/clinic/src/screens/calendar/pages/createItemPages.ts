import { differenceInCalendarDays } from 'date-fns';
import type { DayAxis } from '#/components/calendar/dayAxis';
import { dateRangeToDayTimeSpan, firstDayOf, lastDayOf } from '#/components/calendar/dayTime';
import type { CalendarPage } from '#/components/calendar/weekView.types';
import type { CalendarItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { hiddenDayItemKind } from '../items/calendarItemKinds';
import type { CalendarItemRow } from '../items/calendarItemRow';
import { calendarItemRowToSpan } from '../items/calendarItemRowToSpan';
import type { LocalEventSpan } from '../items/deviceEventToSpan';
import { mergeDeviceCalendarSpans } from '../items/mergeDeviceCalendarSpans';
import { reanchorSpanToAxis } from '../items/reanchorSpanToAxis';
import { reconcileSpans } from '../items/reconcileSpans';
import type { MovedTo } from '../moving/movedItems';
import { EMPTY_HIDDEN_DAY_COUNTS, type HiddenDayCounts } from './hiddenCounts';
import { hiddenDayGaps } from './hiddenTime';
import type { CountedGap } from './timeMarkers';

export type PageItems = {
  rows: readonly CalendarItemRow[];
  /** The new times of dropped items whose rows haven't been read again. */
  moved: Readonly<Record<string, MovedTo>>;
  /** The former rows of those items, also from other pages. */
  movedRows: readonly CalendarItemRow[];
  deviceSpansFrom: (origin: Date) => readonly LocalEventSpan[];
};

export type PlacedItems = {
  page: CalendarPage<CalendarItemMeta> & { spans: readonly CalendarItemSpan[] };
  /** The page's hidden days, with the number of items on them. */
  gaps: readonly CountedGap[];
  /** The number of items on all hidden days together. */
  onHiddenDays: HiddenDayCounts;
};

const spansByRow = new WeakMap<CalendarItemRow, { origin: Date; span: CalendarItemSpan }>();

/** Cached by row, so that an unchanged row keeps the same span object. */
const spanOf = (row: CalendarItemRow, origin: Date) => {
  const known = spansByRow.get(row);
  if (known?.origin.getTime() === origin.getTime()) return known.span;
  const span = calendarItemRowToSpan(row, origin);
  spansByRow.set(row, { origin, span });
  return span;
};

/** The items of a page's days, including those that were dropped there from another page. */
const spansOfRows = ({ rangeStart }: DayAxis, { rows, movedRows, moved }: PageItems) => {
  const known = new Set(movedRows.length > 0 ? rows.map(({ item_id }) => item_id) : []);
  return [...rows, ...movedRows.filter(({ item_id }) => !known.has(item_id))].map((row) => {
    const span = spanOf(row, rangeStart);
    const to = moved[row.item_id];
    return to ? { ...span, ...dateRangeToDayTimeSpan(rangeStart, to.startDate, to.endDate) } : span;
  });
};

const placeItems = (axis: DayAxis, items: PageItems) => {
  const gaps = hiddenDayGaps(axis).map((gap): CountedGap => ({ ...gap, counts: { ...EMPTY_HIDDEN_DAY_COUNTS } }));
  const onHiddenDays = { ...EMPTY_HIDDEN_DAY_COUNTS };
  const lastDay = differenceInCalendarDays(axis.rangeEnd, axis.rangeStart);
  const merged = mergeDeviceCalendarSpans(spansOfRows(axis, items), items.deviceSpansFrom(axis.rangeStart));
  const spans = merged.flatMap((item) => {
    if (firstDayOf(item) > lastDay || lastDayOf(item) < 0) return [];
    const { span, hiddenDayOffsets } = reanchorSpanToAxis(item, axis);
    const kind = hiddenDayItemKind(item.meta);
    const reached = gaps.filter(({ dayOffsets }) => dayOffsets.some((day) => hiddenDayOffsets.includes(day)));
    for (const { counts } of reached) counts[kind]++;
    if (reached.length > 0) onHiddenDays[kind]++;
    return span ?? [];
  });
  return { spans, gaps, onHiddenDays };
};

/**
 * Creates the pages of one clinic's calendar. Unchanged parts stay the same objects, also when a neighbouring page
 * becomes the shown one.
 */
export const createItemPages = () => {
  const placed = new WeakMap<DayAxis, PlacedItems>();
  /** `items` is null while they load: then the page keeps its former content. */
  return (axis: DayAxis, items: PageItems | null): PlacedItems | undefined => {
    const former = placed.get(axis);
    if (!items) return former;
    const { spans, ...hidden } = placeItems(axis, items);
    const kept = reconcileSpans(former?.page.spans ?? [], spans);
    const page = former?.page.spans === kept ? former.page : { axis, spans: kept };
    const result = { page, ...hidden };
    placed.set(axis, result);
    return result;
  };
};
