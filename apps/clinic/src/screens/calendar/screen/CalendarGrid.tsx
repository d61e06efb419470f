import { useValue } from '@legendapp/state/react';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { DAY_NUMBER_ROW_HEIGHT, VERTICAL_HEADER_WIDTH } from '#/components/calendar/cells/gridLook';
import { WeekView } from '#/components/calendar/WeekView';
import { useAutoSetActiveDate } from '#/components/calendar/week/useAutoSetActiveDate';
import type { ConcreteTimeProps, WeekViewProps } from '#/components/calendar/weekView.types';
import { Spinner } from '#/components/Spinner';
import { minute$ } from '#/library/locale/deviceLocale';
import { useLocale } from '#/library/locale/LocaleProvider';
import { blockLabelOf } from '#/records/appointments/block/blockLabelOf';
import { blockStepsOf } from '#/records/appointments/block/blockRoom';
import { blockScale$ } from '#/records/appointments/block/blockScale';
import type { CalendarItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { RawBlock } from '#/records/appointments/block/RawBlock';
import { TaskCompletionToggle } from '#/records/tasks/TaskCompletionToggle';
import { AllDayLabel } from '../allDay/AllDayLabel';
import { useAllDayBandHeight } from '../allDay/allDayBand';
import { WeekViewAllDayRowCell } from '../allDay/WeekViewAllDayRowCell';
import { GridBackground } from '../background/GridBackground';
import { CreationChooser } from '../creating/CreationChooser';
import { creationKindsOf } from '../creating/creationKinds';
import { calendarLaneRules } from '../items/calendarLanes';
import { BlockMenu } from '../moving/BlockMenu';
import { TimeChangeToast } from '../moving/TimeChangeToast';
import { useCalendarHands } from '../moving/useCalendarHands';
import type { useCalendarPages } from '../pages/useCalendarPages';
import { appointmentForm$ } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';
import { CalendarOverlay, TimeMarkersContext } from './CalendarOverlay';
import { DayHeader } from './DayHeader';
import { HiddenItemsLine } from './HiddenItemsLine';
import { useScrollRequest } from './useScrollRequest';

const ItemBlock = (props: ConcreteTimeProps<CalendarItemMeta>) => (
  <RawBlock {...props} TaskToggle={TaskCompletionToggle} />
);

const NOTHING: readonly CalendarItemSpan[] = [];

type GridProps = WeekViewProps<CalendarItemMeta>;
type Props = Omit<ReturnType<typeof useCalendarPages>, 'isLoading'> &
  Required<Pick<GridProps, 'zoom' | 'onPageChange'>> &
  Pick<GridProps, 'scrollToTimeRequest'>;

/** The calendar's items among the hours of their days, with all that hands do to them. */
export function CalendarGrid({ initialScrollTime, isOpen, scrollToTimeRequest: asked, ...props }: Props) {
  const scrollToTimeRequest = useScrollRequest({ asked, isOpen, firstTime: initialScrollTime });
  // Until then it is not known at which hour it opens; afterwards it stays, while other days are read.
  const [firstScrollTime, setFirstScrollTime] = useState(initialScrollTime);
  if (initialScrollTime && !firstScrollTime) setFirstScrollTime(initialScrollTime);
  return firstScrollTime ? (
    <Grid {...props} initialScrollTime={firstScrollTime} scrollToTimeRequest={scrollToTimeRequest} />
  ) : (
    <View className="flex-1 items-center justify-center">
      <Spinner />
    </View>
  );
}

type OpenProps = Omit<Props, 'initialScrollTime' | 'isOpen'> & { initialScrollTime: readonly [number, number] };

function Grid({ refresh, offDayMarkers, offHoursMarkers, hiddenItems, ...pages }: OpenProps) {
  const { page, onPageChange } = pages;
  const { axis } = page;
  const markers = useMemo(() => ({ offDayMarkers, offHoursMarkers }), [offDayMarkers, offHoursMarkers]);
  const { clockFormatter } = useLocale();
  const blockLabel = useCallback((span: CalendarItemSpan) => blockLabelOf(span, clockFormatter), [clockFormatter]);
  const blockScale = useValue(blockScale$);
  const blockSteps = useMemo(() => blockStepsOf(blockScale), [blockScale]);
  const bandHeight = useAllDayBandHeight(page);
  const hands = useCalendarHands({ axis, refresh, onPageChange });

  const [pendingCreationTimes, setPendingCreationTimes] = useState(NOTHING);
  useAutoSetActiveDate({ axis, pendingCreationTimes, setPendingCreationTimes });
  const minute = useValue(minute$);
  const currentTime = useMemo(() => new Date(minute), [minute]);
  const isBooking = useValue(appointmentForm$.isOpen);
  // The time that was selected for it stays in sight until then.
  useEffect(() => {
    if (!isBooking) setPendingCreationTimes(NOTHING);
  }, [isBooking]);
  const canCreate = useValue(() => creationKindsOf(calendarRights$.get()).length > 0);

  /** The date bar names it. */
  const isSingleDay = axis.numColumns === 1;
  return (
    <TimeMarkersContext value={markers}>
      <HiddenItemsLine {...hiddenItems} />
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
        headerRowCell={isSingleDay ? undefined : DayHeader}
        allDayRowCell={WeekViewAllDayRowCell}
        corner={<AllDayLabel height={bandHeight} />}
        horizontalHeaderHeight={bandHeight + (isSingleDay ? 0 : DAY_NUMBER_ROW_HEIGHT)}
        verticalHeaderWidth={VERTICAL_HEADER_WIDTH}
        currentTime={currentTime}
      />
      <BlockMenu />
      <TimeChangeToast />
    </TimeMarkersContext>
  );
}
