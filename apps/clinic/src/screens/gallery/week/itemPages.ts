import { createAxisAt } from '#/components/calendar/createAxisAt';
import { type DayAxis, spanForDateRange } from '#/components/calendar/dayAxis';
import type { DayTimeSpan } from '#/components/calendar/dayTime';
import type { CalendarPage } from '#/components/calendar/weekView.types';
import type { Item } from './madeUpItems';

const WEEK_STARTS_ON = 6;
const ALL_BUT_FRIDAY = 0b1011111;

/** Returns a function from a date to the days of its page. */
export const createAxes = (numColumns: number, hidesFridays: boolean) =>
  createAxisAt({ numColumns, openMask: hidesFridays ? ALL_BUT_FRIDAY : null, weekStartsOn: WEEK_STARTS_ON });

const spans = new WeakMap<Item, { axis: DayAxis; span: DayTimeSpan<Item> | null }>();

/** Cached: the same object as long as the item is unchanged, so that only changed ones are rendered again. */
const spanOf = (item: Item, axis: DayAxis) => {
  const known = spans.get(item);
  if (known?.axis === axis) return known.span;
  const range = spanForDateRange(axis, item.start, item.end);
  const span = range && { ...range, id: item.id, meta: item };
  spans.set(item, { axis, span });
  return span;
};

/**
 * Returns a function from days to their page. It returns the same object for the same days, so that a page that is
 * turned to isn't rendered again.
 */
export const createPages = (items: readonly Item[]) => {
  const pages = new WeakMap<DayAxis, CalendarPage<Item>>();
  // Thousands of dates are compared more slowly than numbers, while a page is being turned.
  const timed = items.map((item) => ({ item, start: item.start.getTime(), end: item.end.getTime() }));
  return (axis: DayAxis): CalendarPage<Item> => {
    const from = axis.rangeStart.getTime();
    const to = axis.nextOrigin().getTime();
    const page = pages.get(axis) ?? {
      axis,
      spans: timed
        .filter(({ start, end }) => start < to && end > from)
        .map(({ item }) => spanOf(item, axis))
        .filter((span) => span !== null),
    };
    pages.set(axis, page);
    return page;
  };
};
