/*
 * Puts the calendar screen together: header, options, the grid or the list, prefetching and the
 * forms. Data runs downwards through the hooks: the filtered crowd and the width give the number
 * of columns, these and the schedule give the window of days, and the window gives the pages that
 * are drawn. Moves go the other way, as the header, the search and the grid call functions that
 * change the window, from which new pages follow. Prefetching, forms and the line about orphaned
 * visits wait until the screen is at rest.
 */
import { useValue } from '@legendapp/state/react';
import { isToday } from 'date-fns';
import { type ComponentProps, Suspense, useCallback, useMemo, useRef } from 'react';
import type { View } from 'react-native';
import { CalendarWindowPrefetch } from '#/components/calendar/pager/CalendarWindowPrefetch';
import { useCalendarZoom } from '#/components/calendar/zoom/useCalendarZoom';
import { type LayerState, lazyPart } from '#/components/lazyPart';
import { useIsReadWhole } from '#/components/lists/useIsReadWhole';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useIsMobile } from '#/components/viewport';
import { useDevFeatureFlag } from '#/library/flags/devFeatureFlags';
import { useOrganization } from '#/library/user/organizationContext';
import { ClinicTimeNote } from '#/records/appointments/ClinicTimeNote';
import { flashCalendarDate } from '#/records/appointments/calendarFlashes';
import { resolveSuggestionAnchorDayForWindow } from '#/records/appointments/scheduling/suggestionAnchor';
import { useAreBookingsKnown } from '#/records/appointments/useAreBookingsKnown';
import type { AgendaViewHandle } from '../agenda/AgendaView';
import { DayAgenda } from '../agenda/DayAgenda';
import { type Crowd, narrowCrowd } from '../crowd/crowd';
import { useDeviceCalendarEvents } from '../externalCalendars/deviceCalendar/deviceCalendarQueries';
import type { useCalendarFilters } from '../filters/useCalendarFilters';
import type { useInitialAppointmentFormValues } from '../filters/useInitialAppointmentFormValues';
import { createBuildCalendarItemsQuery } from '../items/createBuildCalendarItemsQuery';
import { useCalendarPages } from '../pages/useCalendarPages';
import { useShowItem } from '../search/useShowItem';
import { forgetCalendarForms, isFormOpen } from '../state/calendarForms';
import { usePublishCalendarState } from '../state/usePublishCalendarState';
import { usePublishWorkSchedule } from '../workHours/usePublishWorkSchedule';
import { AddButtons } from './AddButtons';
import { Arriving } from './Arriving';
import type { CalendarAppointmentForm } from './CalendarAppointmentForm';
import { CalendarFaces } from './CalendarFaces';
import { CalendarGrid } from './CalendarGrid';
import { CalendarHeader } from './CalendarHeader';
import { CalendarOptions } from './CalendarOptions';
import { OrphanedVisitsLine } from './OrphanedVisitsLine';
import { useCalendarColumns } from './useCalendarColumns';
import { useCalendarWindow } from './useCalendarWindow';
import { useOpenAskedForm } from './useOpenAskedForm';
import { useReveal } from './useReveal';
import { useShownMember } from './useShownMember';

type FormsProps = ComponentProps<typeof CalendarAppointmentForm>;
// Loaded later: most users open the calendar only to look at it.
const LoadedForms = lazyPart<FormsProps & LayerState>(() => import('./CalendarForms'));

/**
 * Open state is read from the shared form state rather than passed in, so any part of the calendar
 * can open a form without knowing this component. Closing clears that same state.
 */
const CalendarForms = (props: FormsProps) => (
  <Suspense fallback={null}>
    <LoadedForms {...props} isOpen={useValue(isFormOpen)} onClose={forgetCalendarForms} />
  </Suspense>
);

type Props = {
  narrowing: ReturnType<typeof useCalendarFilters>;
  booking: ReturnType<typeof useInitialAppointmentFormValues>;
  /** How full the clinic's days usually are. */
  crowd: Crowd;
  /**
   * The whole width, including the column of hours, which useCalendarColumns takes off before it
   * counts days.
   */
  width: number;
};

/** The calendar of one clinic. */
export function ClinicCalendar({ narrowing, booking, crowd, width }: Props) {
  const { filters, itemsFilter } = narrowing;
  const { organizationId } = useOrganization();
  const isMobile = useIsMobile();
  const isAtRest = useIsAtRest();
  // The narrowed crowd is used twice, for the number of columns and for the grid's atOnce, so both
  // rest on the same filters.
  const shownCrowd = useMemo(() => narrowCrowd(crowd, filters), [crowd, filters]);
  const { columns, numColumns, isTooNarrow, isList } = useCalendarColumns({ width, crowd: shownCrowd });
  const isAlwaysList = useDevFeatureFlag('enable_appointments_agenda_view');
  // The flag forces the list at any width. The menu then offers no choice between list and grid,
  // since choosing the grid would have no effect.
  const isAgenda = isAlwaysList || isList;
  usePublishCalendarState();
  useOpenAskedForm(booking.initialValues);
  // Has to come before the window and the pages, which both take scheduleReady.
  const { ready: scheduleReady } = usePublishWorkSchedule(organizationId, useShownMember(filters));
  // What remains in dateRules is isWeekWindow and isDateUnavailable, which go to the date bar
  // unchanged.
  const { axis, axisAt, openMask, goToDate, goToToday, turn, toggleDay, leaveDay, ...dateRules } = useCalendarWindow({
    columns,
    numColumns,
    isAgenda,
    scheduleReady,
  });
  // Neighbouring pages are for the grid, and wait until the screen is at rest.
  const hasNeighbours = !isAgenda && isAtRest;
  // Covers the previous, the shown and the next page. If a page of five days begins on the 10th
  // and turns by five, the range runs from the 5th to the 20th: the end is found by building the
  // next page's axis and asking where the one after it begins.
  const deviceEvents = useDeviceCalendarEvents({
    enabled: narrowing.visibility.showLocalDeviceCalendar,
    startDate: axis.previousOrigin(),
    endDate: axisAt(axis.nextOrigin()).nextOrigin(),
  });
  const pages = useCalendarPages({ axis, axisAt, openMask, itemsFilter, deviceEvents, hasNeighbours, scheduleReady });
  const { page, visibleTimeRange, isLoading } = pages;
  // Both must hold: the bookings from the start of the range are read, and the pages have stopped
  // loading. The hook comes first so that a loading page can't skip it.
  const isWhole = useIsReadWhole(useAreBookingsKnown(axis.rangeStart), pages.refresh) && !isLoading;
  // Keeps its identity until the filter changes, so the prefetch isn't handed a new function on
  // every render.
  const buildQuery = useCallback(
    (start: Date, end: Date) => createBuildCalendarItemsQuery(start, end, itemsFilter),
    [itemsFilter],
  );
  // Wraps the window's moves, so that going to a date and scrolling to a time within it can be
  // asked for together.
  const { reveal, showNow, revealRequest, scrollToTimeRequest } = useReveal({
    axis,
    openMask,
    visibleTimeRange,
    goToDate,
    goToToday,
    isAgenda,
  });
  const showFound = useShowItem({ narrowing, reveal });
  const zoom = useCalendarZoom();

  // Null while the grid is shown, as the list alone sets it; hence the optional call in showToday.
  const agenda = useRef<AgendaViewHandle>(null);
  // Set by the add buttons in the header and read by the forms, which are rendered far from them.
  const addButton = useRef<View>(null);
  const { rangeStart, rangeEnd } = axis;
  const showToday = () => {
    showNow();
    agenda.current?.scrollToToday();
  };
  return (
    <>
      <CalendarHeader
        narrowing={narrowing}
        showFound={showFound}
        dateBar={{
          ...dateRules,
          numColumns: axis.numColumns,
          startDate: rangeStart,
          endDate: rangeEnd,
          previous: () => turn(-1),
          next: () => turn(1),
          current: showToday,
          goToDate: (date) => {
            // Today takes the same path as the button for today, so that picking it in the date
            // bar also scrolls to it. Other dates just move the window.
            if (isToday(date)) showToday();
            else goToDate(date);
            flashCalendarDate(date);
          },
        }}
      >
        <CalendarOptions
          page={page}
          filters={filters}
          columns={columns}
          leaveDay={leaveDay}
          zoom={zoom}
          isAgenda={isAgenda}
          canChooseList={isTooNarrow && !isAlwaysList}
        />
        <AddButtons ref={addButton} startDate={rangeStart} />
      </CalendarHeader>
      <ClinicTimeNote className="border-outline-200 border-b bg-background-50 px-edge py-2" />
      {isAtRest && <OrphanedVisitsLine setFilters={narrowing.setFilters} reveal={reveal} />}
      <CalendarFaces spans={page.spans}>
        <Arriving isWhole={isWhole}>
          {isAgenda ? (
            <DayAgenda
              ref={agenda}
              page={page}
              filters={filters}
              isUnread={isLoading && page.spans.length === 0}
              isWhole={isWhole}
              revealRequest={revealRequest}
            />
          ) : (
            <CalendarGrid
              {...pages}
              filters={filters}
              width={width}
              atOnce={shownCrowd.atOnce}
              zoom={zoom.zoom}
              scrollToTimeRequest={scrollToTimeRequest}
              onPageChange={turn}
              toggleDay={toggleDay}
            />
          )}
        </Arriving>
      </CalendarFaces>
      {isAtRest && (
        <CalendarWindowPrefetch
          axis={axis}
          axisAt={axisAt}
          reach={isMobile ? 3 : 2}
          // The grid renders the nearest pages itself.
          fromStep={isAgenda ? 1 : 2}
          buildQuery={buildQuery}
        />
      )}
      {isAtRest && (
        <CalendarForms
          filters={filters}
          isAgenda={isAgenda}
          booking={booking}
          anchorDay={resolveSuggestionAnchorDayForWindow({
            viewStart: rangeStart,
            viewEnd: rangeEnd,
            nextWindowStart: axis.nextOrigin(),
          })}
          addButton={addButton}
        />
      )}
    </>
  );
}
