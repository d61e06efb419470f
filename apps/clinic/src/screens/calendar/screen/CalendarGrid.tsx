/*
 * Prepares the loaded pages for `WeekView` and supplies the components, labels and handlers it
 * draws with. `CalendarGrid` adds the doctors' lanes and holds back the grid until a first scroll
 * time is known; `Grid` then works out sizes and labels and keeps the time selected for a new
 * item. `WeekView` renders blocks, headers and overlays itself, so what these need beyond its
 * props, such as widths, markers and the day toggle, reaches them by context. Values passed down
 * are memoized, so that a render of `Grid` alone doesn't change them.
 */
import { useValue } from '@legendapp/state/react';
import { createContext, useCallback, useContext, useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useFixedLanes, useIsBeside } from '#/components/calendar/calendarContext';
import { DAY_NUMBER_ROW_HEIGHT, VERTICAL_HEADER_WIDTH } from '#/components/calendar/cells/gridLook';
import { WeekView } from '#/components/calendar/WeekView';
import { useAutoSetActiveDate } from '#/components/calendar/week/useAutoSetActiveDate';
import type { ConcreteTimeProps, WeekViewProps } from '#/components/calendar/weekView.types';
import { Spinner } from '#/components/Spinner';
import { minute$ } from '#/library/locale/deviceLocale';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { blockLabelOf } from '#/records/appointments/block/blockLabelOf';
import { blockStepsOf, nameSizeOf } from '#/records/appointments/block/blockRoom';
import { blockScale$ } from '#/records/appointments/block/blockScale';
import type { CalendarItemMeta, CalendarItemSpan, TaskToggleProps } from '#/records/appointments/block/calendarItem';
import { RawBlock } from '#/records/appointments/block/RawBlock';
import { ArrivalsNotedContext } from '#/records/appointments/block/useVisitState';
import { TaskCompletionToggle } from '#/records/tasks/TaskCompletionToggle';
import { BlockFacesContext } from '#/records/team/BlockDoctorAvatar';
import { memoize } from '#/utils/memoize';
import { AllDayLabel } from '../allDay/AllDayLabel';
import { useAllDayBandHeight } from '../allDay/allDayBand';
import { WeekViewAllDayRowCell } from '../allDay/WeekViewAllDayRowCell';
import { GridBackground } from '../background/GridBackground';
import { CreationChooser, ShownDoctorsContext } from '../creating/CreationChooser';
import { creationKindsOf } from '../creating/creationKinds';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { calendarLaneRules } from '../items/calendarLanes';
import { BlockMenu } from '../moving/BlockMenu';
import { TimeChangeToast } from '../moving/TimeChangeToast';
import { useCalendarHands } from '../moving/useCalendarHands';
import type { useCalendarPages } from '../pages/useCalendarPages';
import { DoctorHead } from '../people/DoctorHead';
import type { DoctorLanes } from '../people/doctorLanes';
import { useDoctorLanes } from '../people/useDoctorLanes';
import { appointmentForm$ } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';
import { CalendarOverlay, TimeMarkersContext } from './CalendarOverlay';
import { DayCorner, DayHeader, ToggleDayContext } from './DayHeader';
import { HiddenItemsLine } from './HiddenItemsLine';
import { useScrollRequest } from './useScrollRequest';

/**
 * Replaces the members' faces inside a doctor's lane. It is one constant, so the context's value
 * stays the same between renders.
 */
const NO_FACES: ReadonlyMap<string, string> = new Map();

/** A task's checkbox; a stop for Tab only on the shown page. */
const TaskToggle = (props: TaskToggleProps) => <TaskCompletionToggle {...props} tabIndex={useIsBeside() ? -1 : 0} />;

/** In points. They change with the number of days, but not as pages are turned. */
type DayWidths = { day: number; lane: number };
/**
 * The zeros apply only outside `Grid`, which provides the real widths.
 */
const DayWidthsContext = createContext<DayWidths>({ day: 0, lane: 0 });

/**
 * Draws one item. In a doctor's lane it leaves out what the lane's header says already; elsewhere
 * the block keeps the doctor's face and name.
 */
function ItemBlock({ timeSpan, ...props }: ConcreteTimeProps<CalendarItemMeta>) {
  const lanes = useFixedLanes<DoctorLanes>();
  const { day, lane } = useContext(DayWidthsContext);
  // Fixed lanes share the day evenly: 300 points and three lanes leave 100 for each name. Without
  // them, the width is estimated from how many items usually stand side by side.
  const look = { nameSize: nameSizeOf(lanes ? day / lanes.keys.length : lane), TaskToggle };
  // Also taken in a grid with lanes, if the item's lane isn't a doctor's: nothing above it says
  // whose it is.
  if (!lanes?.doctors.has(lanes.keyOf(timeSpan))) return <RawBlock {...props} {...look} timeSpan={timeSpan} />;
  // The lane's header has the doctor's face and name already.
  const { meta } = timeSpan;
  // The name is cleared in a copy, since the span itself is shared with the rest of the calendar.
  const ofDoctor = meta?.type === 'member-blocked' ? { ...timeSpan, meta: { ...meta, assignee_name: null } } : timeSpan;
  return (
    <BlockFacesContext value={NO_FACES}>
      <RawBlock {...props} {...look} timeSpan={ofDoctor} />
    </BlockFacesContext>
  );
}

/**
 * Being one constant, it can be set again without causing a render when nothing was selected.
 */
const NOTHING: readonly CalendarItemSpan[] = [];

type GridProps = WeekViewProps<CalendarItemMeta>;
type Props = Omit<ReturnType<typeof useCalendarPages>, 'isLoading'> &
  Required<Pick<GridProps, 'zoom' | 'onPageChange'>> &
  Pick<GridProps, 'scrollToTimeRequest'> & {
    filters: AppointmentFilters;
    toggleDay: ((date: Date) => void) | undefined;
    /** The calendar's width, in points. */
    width: number;
    /** How many items usually stand side by side. */
    atOnce: number;
  };

/** The calendar's days with their hours and items, which can be moved and edited there. */
export function CalendarGrid({ initialScrollTime, isOpen, scrollToTimeRequest: asked, filters, ...props }: Props) {
  // The pages come back with the lanes of the doctors. Its `isReady` is used here rather than
  // passed on to the grid.
  const { isReady, ...pages } = useDoctorLanes(props, filters);
  const scrollToTimeRequest = useScrollRequest({ asked, isOpen, firstTime: initialScrollTime });
  // Wait until the initial hour is known. Afterwards the grid stays mounted while other days load.
  const [firstScrollTime, setFirstScrollTime] = useState(isReady ? initialScrollTime : null);
  // Setting state while rendering makes React render again at once, before the spinner is shown.
  // The condition fails the next time, so this happens once, and the times of later pages don't
  // replace the first.
  if (isReady && initialScrollTime && !firstScrollTime) setFirstScrollTime(initialScrollTime);
  return firstScrollTime ? (
    <ShownDoctorsContext value={filters.assignedOrganizationMemberIds}>
      <Grid {...props} {...pages} initialScrollTime={firstScrollTime} scrollToTimeRequest={scrollToTimeRequest} />
    </ShownDoctorsContext>
  ) : (
    <View className="flex-1 items-center justify-center">
      <Spinner />
    </View>
  );
}

/**
 * The pages are those with lanes added, and the scroll time can no longer be null: `CalendarGrid`
 * mounts `Grid` only with one.
 */
type OpenProps = Omit<Props, 'initialScrollTime' | 'isOpen' | 'filters' | 'page' | 'neighbours'> &
  Pick<GridProps, 'page' | 'neighbours'> & { hasLanes: boolean; initialScrollTime: readonly [number, number] };

function Grid({
  refresh,
  offDayMarkers,
  offHoursMarkers,
  hiddenItems,
  toggleDay,
  width,
  atOnce,
  hasLanes,
  ...pages
}: OpenProps) {
  const { page, onPageChange } = pages;
  const { axis } = page;
  // The columns share what the hours leave. If the calendar were 750 points wide and the hours
  // took 50, seven days would get 100 each, and with two items at once a lane would get 50.
  const dayWidth = (width - VERTICAL_HEADER_WIDTH) / axis.numColumns;
  const dayWidths = useMemo(() => ({ day: dayWidth, lane: dayWidth / atOnce }), [dayWidth, atOnce]);
  const markers = useMemo(() => ({ offDayMarkers, offHoursMarkers }), [offDayMarkers, offHoursMarkers]);
  const { clockFormatter } = useLocale();
  const shortDate = useShortDate();
  const minute = useValue(minute$);
  // The same `Date` is kept until `minute$` changes; a new one on each render would renew the
  // labels of the blocks every time.
  const currentTime = useMemo(() => new Date(minute), [minute]);
  const hasNotedArrivals = useContext(ArrivalsNotedContext);
  const faces = useContext(BlockFacesContext);
  // Keyed by the time as a number, because equal dates are different objects. A new `shortDate`
  // starts an empty cache, so no text in a former format is kept.
  const dayTextOf = useMemo(() => memoize((time: number) => shortDate(time, { withWeekday: true })), [shortDate]);
  // It changes with each minute, as a label can depend on the current time, and when the faces or
  // the noting of arrivals change.
  const blockLabel = useCallback(
    (span: CalendarItemSpan, date: Date) =>
      blockLabelOf(span, {
        day: dayTextOf(date.getTime()),
        clockFormatter,
        now: currentTime,
        areArrivalsNoted: hasNotedArrivals,
        faces,
      }),
    [dayTextOf, clockFormatter, currentTime, hasNotedArrivals, faces],
  );
  const blockScale = useValue(blockScale$);
  const blockSteps = useMemo(() => blockStepsOf(blockScale), [blockScale]);
  const bandHeight = useAllDayBandHeight(page);
  const hands = useCalendarHands({ axis, refresh, onPageChange });

  // The times selected for a new item, not yet stored. They are given to `WeekView`, which changes
  // them through `onPendingCreationTimesChange`.
  const [pendingCreationTimes, setPendingCreationTimes] = useState(NOTHING);
  useAutoSetActiveDate({ axis, pendingCreationTimes, setPendingCreationTimes });
  const isBooking = useValue(appointmentForm$.isOpen);
  // The selected time stays visible behind the form of an appointment until that closes.
  useEffect(() => {
    // Runs on closing and on mounting, not on opening. Only the appointment form counts here, so
    // opening or closing another form leaves the selection alone.
    if (!isBooking) setPendingCreationTimes(NOTHING);
  }, [isBooking]);
  // Computed inside `useValue`, so the grid renders again only when the answer changes. Without
  // any kind to create, `WeekView` gets no handler for selecting times.
  const canCreate = useValue(() => creationKindsOf(calendarRights$.get()).length > 0);

  /** The date bar names a single day. Only one that was opened from several days has a header, which leads back. */
  const hasDayHeads = axis.numColumns > 1 || toggleDay !== undefined;
  // Keep the header's height on a day without lanes beside others, so that the hours don't shift when pages are turned.
  const hasHeads = hasDayHeads || hasLanes;
  // `hands` is spread after `pages`, so its props win where both have one of the same name. The
  // header's height must match what is drawn in it: the all-day band alone, or the band and the
  // row of day numbers if there are heads.
  return (
    <TimeMarkersContext value={markers}>
      <ToggleDayContext value={toggleDay}>
        <HiddenItemsLine {...hiddenItems} />
        <DayWidthsContext value={dayWidths}>
          <WeekView<CalendarItemMeta>
            {...pages}
            {...hands}
            testID="calendar"
            direction="rtl"
            minutePrecision={15}
            laneRules={calendarLaneRules}
            concreteTimeComponent={ItemBlock}
            blockSteps={blockSteps}
            blockLabel={blockLabel}
            pendingCreationTimes={pendingCreationTimes}
            onPendingCreationTimesChange={canCreate ? setPendingCreationTimes : undefined}
            pendingCreationComponent={CreationChooser}
            backgroundComponent={GridBackground}
            overlayComponent={CalendarOverlay}
            headerRowCell={hasDayHeads ? DayHeader : undefined}
            headCorner={page.lanes && toggleDay && <DayCorner date={axis.rangeStart} />}
            laneHead={DoctorHead}
            allDayRowCell={WeekViewAllDayRowCell}
            corner={<AllDayLabel height={bandHeight} />}
            horizontalHeaderHeight={bandHeight + (hasHeads ? DAY_NUMBER_ROW_HEIGHT : 0)}
            verticalHeaderWidth={VERTICAL_HEADER_WIDTH}
            currentTime={currentTime}
          />
        </DayWidthsContext>
        <BlockMenu />
        <TimeChangeToast />
      </ToggleDayContext>
    </TimeMarkersContext>
  );
}
