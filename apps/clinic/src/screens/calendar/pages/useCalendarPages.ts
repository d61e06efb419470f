import { useValue } from '@legendapp/state/react';
import { endOfDay } from 'date-fns';
import { createRef, useCallback, useMemo } from 'react';
import type { DayAxis } from '#/components/calendar/dayAxis';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { DeviceCalendarEvent } from '#/records/appointments/block/calendarItem';
import { deviceDays } from '../externalCalendars/deviceCalendar/deviceCalendarEvents';
import type { CalendarItemsFilter } from '../filters/calendarScopes';
import type { CalendarItemRow } from '../items/calendarItemRow';
import { createBuildCalendarItemsQuery } from '../items/createBuildCalendarItemsQuery';
import { deviceEventToSpan } from '../items/deviceEventToSpan';
import { movedItems$ } from '../moving/movedItems';
import { hideOffHours$, workSchedule$ } from '../workHours/calendarHours';
import { createItemPages, type PageItems, type PlacedItems } from './createItemPages';
import { EMPTY_HIDDEN_DAY_COUNTS } from './hiddenCounts';
import { hiddenItemsOf } from './hiddenItems';
import { computeInitialScrollTime, isOpenOn, workingHoursOf } from './shownHours';
import { offDayMarkersOf, offHoursMarkersOf } from './timeMarkers';

const NOTHING: readonly never[] = [];

const useItemRows = (axis: DayAxis | null, filter: CalendarItemsFilter, isShown = false) =>
  useLiveQuery(
    axis ? createBuildCalendarItemsQuery(axis.rangeStart, endOfDay(axis.rangeEnd), filter) : skipToken,
    isShown ? 'calendar:items' : undefined,
    { canWait: !isShown },
  );

type Options = {
  /** The shown days. `axisAt` returns the days of the page around any date. */
  axis: DayAxis;
  axisAt: (date: Date) => DayAxis;
  /** The working days; null if there are no others that could be hidden. */
  openMask: number | null;
  itemsFilter: CalendarItemsFilter;
  /** Events of the device's calendars, for the shown page and its neighbours. */
  deviceEvents?: readonly DeviceCalendarEvent[];
  /** Whether to read the neighbouring pages too. */
  hasNeighbours: boolean;
  /** Whether the working hours have loaded. */
  scheduleReady: boolean;
};

/** The shown page, its neighbours, and what is hidden there. Unchanged parts stay the same objects. */
export const useCalendarPages = ({
  axis,
  axisAt,
  openMask,
  itemsFilter,
  deviceEvents = NOTHING,
  hasNeighbours,
  scheduleReady,
}: Options) => {
  const schedule = useValue(workSchedule$);
  const isHidingHours = useValue(hideOffHours$);
  const moved = useValue(movedItems$);

  const { data: rows, refresh: refreshShown } = useItemRows(axis, itemsFilter, true);
  const isLoading = rows === undefined;
  const previousAxis = hasNeighbours ? axisAt(axis.previousOrigin()) : null;
  const nextAxis = hasNeighbours ? axisAt(axis.nextOrigin()) : null;
  const { data: previousRows, refresh: refreshPrevious } = useItemRows(isLoading ? null : previousAxis, itemsFilter);
  const { data: nextRows, refresh: refreshNext } = useItemRows(isLoading ? null : nextAxis, itemsFilter);
  const refresh = useCallback(async () => {
    await refreshShown();
    // The item may have been moved to a neighbouring page.
    await Promise.all([refreshPrevious(), refreshNext()]);
  }, [refreshShown, refreshPrevious, refreshNext]);

  const movedRows = useMemo(() => {
    if (Object.keys(moved).length === 0) return NOTHING;
    const known = [previousRows, nextRows, rows].flatMap((ofPage) => ofPage ?? []);
    return [...new Map(known.filter(({ item_id }) => item_id in moved).map((row) => [row.item_id, row])).values()];
  }, [moved, rows, previousRows, nextRows]);

  const { organizationId } = itemsFilter;
  // biome-ignore lint/correctness/useExhaustiveDependencies: nothing of another clinic may stay
  const { pageOf, latest } = useMemo(
    () => ({ pageOf: createItemPages(), latest: createRef<PlacedItems>() }),
    [organizationId],
  );
  const toItems = useMemo(() => {
    const deviceSpansFrom = (origin: Date) => deviceEvents.map((event) => deviceEventToSpan(event, origin, deviceDays));
    return (known: readonly CalendarItemRow[] | undefined): PageItems | null =>
      known ? { rows: known, moved, movedRows, deviceSpansFrom } : null;
  }, [deviceEvents, moved, movedRows]);

  const shown = useMemo(() => pageOf(axis, toItems(rows)), [pageOf, axis, toItems, rows]);
  const previous = useMemo(
    () => (previousAxis ? pageOf(previousAxis, toItems(previousRows))?.page : undefined),
    [pageOf, previousAxis, toItems, previousRows],
  );
  const next = useMemo(
    () => (nextAxis ? pageOf(nextAxis, toItems(nextRows))?.page : undefined),
    [pageOf, nextAxis, toItems, nextRows],
  );
  const hasPage = shown !== undefined;
  const neighbours = useMemo(
    () => (hasNeighbours && hasPage ? { previous, next } : undefined),
    [hasNeighbours, hasPage, previous, next],
  );
  const empty = useMemo(
    () => ({ page: { axis, spans: NOTHING }, gaps: NOTHING, onHiddenDays: EMPTY_HIDDEN_DAY_COUNTS }),
    [axis],
  );
  // Keep the former page until the new one has loaded: an empty page would look free.
  if (shown) latest.current = shown;
  const { page, gaps, onHiddenDays } = shown ?? latest.current ?? empty;

  const { numberFormatter, listFormatterOf } = useLocale();
  const visibleTimeRange = useMemo(
    () => (isHidingHours ? workingHoursOf(schedule) : undefined),
    [isHidingHours, schedule],
  );
  const markers = useMemo(() => {
    const format = { formatNumber: numberFormatter.format, listFormatter: listFormatterOf('conjunction') };
    return {
      offDayMarkers: offDayMarkersOf(page.axis, gaps, openMask, format),
      offHoursMarkers: offHoursMarkersOf(page.spans, visibleTimeRange, format),
      hiddenItems: hiddenItemsOf(page.spans, visibleTimeRange, onHiddenDays, format),
    };
  }, [gaps, onHiddenDays, openMask, page, visibleTimeRange, numberFormatter, listFormatterOf]);

  return {
    page,
    neighbours,
    /** While true, `page` is the former page, or empty. */
    isLoading,
    /** Reads all pages again, and resolves when the new rows are there. */
    refresh,
    ...markers,
    /** Undefined while the whole day is shown. */
    visibleTimeRange,
    isOpen: isOpenOn(axis, schedule),
    /** Null until it can be computed. */
    initialScrollTime: useMemo(
      () => computeInitialScrollTime({ ready: scheduleReady && !isLoading, schedule, axis, items: page.spans }),
      [scheduleReady, isLoading, schedule, axis, page],
    ),
  };
};
