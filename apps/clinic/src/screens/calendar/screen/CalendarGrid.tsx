import { useValue } from '@legendapp/state/react';
import { useCallback } from 'react';
import { DAY_NUMBER_ROW_HEIGHT, VERTICAL_HEADER_WIDTH } from '../../../components/calendar/cells/gridLook';
import { WeekViewHeaderRowCell } from '../../../components/calendar/cells/WeekViewHeaderRowCell';
import { WeekView } from '../../../components/calendar/WeekView';
import type { CalendarPage, ConcreteTimeProps, WeekViewProps } from '../../../components/calendar/weekView.types';
import { useCalendarZoom } from '../../../components/calendar/zoom/useCalendarZoom';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { blockLabelOf } from '../../../records/appointments/block/blockLabelOf';
import { BLOCK_STEPS } from '../../../records/appointments/block/blockRoom';
import type { CalendarItemMeta, CalendarItemSpan } from '../../../records/appointments/block/calendarItem';
import { RawBlock } from '../../../records/appointments/block/RawBlock';
import { TaskCompletionToggle } from '../../../records/tasks/TaskCompletionToggle';
import { AllDayLabel } from '../allDay/AllDayLabel';
import { useAllDayBandHeight } from '../allDay/allDayBand';
import { WeekViewAllDayRowCell } from '../allDay/WeekViewAllDayRowCell';
import { GridBackground } from '../background/GridBackground';
import { calendarLaneRules } from '../items/calendarLanes';
import { currentTime$ } from '../state/currentTime';

const ItemBlock = (props: ConcreteTimeProps<CalendarItemMeta>) => (
  <RawBlock {...props} TaskToggle={TaskCompletionToggle} />
);

type Props = {
  page: CalendarPage<CalendarItemMeta>;
} & Pick<WeekViewProps<CalendarItemMeta>, 'neighbours' | 'onPageChange'>;

/** The calendar's items among the hours of their days. */
export function CalendarGrid({ page, ...pages }: Props) {
  const { hourMinuteFormatter } = useLocale();
  const { zoom } = useCalendarZoom();
  const bandHeight = useAllDayBandHeight(page);
  const isSingleDay = page.axis.numColumns === 1;
  const blockLabel = useCallback(
    (span: CalendarItemSpan) => blockLabelOf(span, hourMinuteFormatter),
    [hourMinuteFormatter],
  );
  return (
    <WeekView<CalendarItemMeta>
      {...pages}
      testID="calendar"
      direction="rtl"
      minutePrecision={15}
      page={page}
      zoom={zoom}
      initialScrollTime={[8, 0]}
      laneRules={calendarLaneRules}
      concreteTimeComponent={ItemBlock}
      blockSteps={BLOCK_STEPS}
      blockLabel={blockLabel}
      backgroundComponent={GridBackground}
      headerRowCell={isSingleDay ? undefined : WeekViewHeaderRowCell}
      allDayRowCell={WeekViewAllDayRowCell}
      corner={<AllDayLabel height={bandHeight} />}
      horizontalHeaderHeight={bandHeight + (isSingleDay ? 0 : DAY_NUMBER_ROW_HEIGHT)}
      verticalHeaderWidth={VERTICAL_HEADER_WIDTH}
      currentTime={useValue(currentTime$)}
    />
  );
}
