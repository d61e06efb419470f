/*
 * Shows the all-day row of a calendar in a whole week view and in bare bands of other widths, all
 * from one list of made-up items. pageOf joins an axis of days with the items' spans. The week
 * view takes that page as a prop, whereas a band hands its two halves to context providers and
 * draws the row's cells itself.
 */
import { startOfWeek } from 'date-fns';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { CalendarActiveTimesProvider, DayAxisProvider } from '#/components/calendar/calendarContext';
import { GridRules } from '#/components/calendar/cells/GridRules';
import { DAY_NUMBER_ROW_HEIGHT, VERTICAL_HEADER_WIDTH } from '#/components/calendar/cells/gridLook';
import { WeekViewHeaderRowCell } from '#/components/calendar/cells/WeekViewHeaderRowCell';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { WeekView } from '#/components/calendar/WeekView';
import { useCalendarZoom } from '#/components/calendar/zoom/useCalendarZoom';
import type { CalendarItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { AllDayLabel } from '../calendar/allDay/AllDayLabel';
import { useAllDayBandHeight } from '../calendar/allDay/allDayBand';
import { WeekViewAllDayRowCell } from '../calendar/allDay/WeekViewAllDayRowCell';
import { calendarLaneRules } from '../calendar/items/calendarLanes';
import { wholeDays } from '../calendar/items/wholeDays';
import { CalendarViewer } from './CalendarViewer';
import { LEAVE, LOCAL, REMOTE, TASK } from './madeUpCalendarItems';
import { Sample } from './Sample';

/**
 * Places an item by its first day, counted from the start of the week, and its length in days.
 */
const on = (day: number, days: number, id: string, meta: CalendarItemMeta): CalendarItemSpan => ({
  id,
  ...wholeDays(day, days),
  meta,
});
/**
 * Day 2 is the crowded one: four items of its own and the leave that runs over it from day 1. Days
 * 5 and 6 stay empty.
 */
const ITEMS = [
  on(0, 1, 'fair', REMOTE),
  on(1, 3, 'leave', LEAVE),
  on(2, 1, 'call', { ...TASK, due_is_all_day: true }),
  on(2, 1, 'done', { ...TASK, description: 'تعقيم الأجهزة', completed_at: '2026-12-22T08:00:00Z' }),
  on(2, 1, 'supplier', LOCAL),
  on(2, 1, 'closed', { ...LEAVE, assigned_organization_member_id: null, reason: 'عيد الميلاد' }),
  on(4, 1, 'order', { ...TASK, description: 'طلب قفازات' }),
  on(4, 1, 'lunch', LOCAL),
];

/**
 * `first` is the day that should land in column 0. With first = 2 an item on day 2 moves to day 0,
 * and the leave that began on day 1 now begins on day -1, before the visible range. Only the spans
 * move; the axis still begins at the start of the week.
 */
const pageOf = (days: number, first = 0) => ({
  axis: contiguousDayAxis(startOfWeek(new Date(), { weekStartsOn: 6 }), days),
  spans: ITEMS.map(({ start, end, ...item }) => ({
    ...item,
    start: { ...start, day: start.day - first },
    end: { ...end, day: end.day - first },
  })),
});

/**
 * Stands in for the timed blocks, so the grid under the all-day row stays bare.
 */
const NoBlock = () => null;

function Week() {
  // Kept in state so that rerenders reuse the same dates and spans instead of reading the clock
  // again.
  const [page] = useState(() => pageOf(7));
  // Goes both to the corner label and into the header's height, on top of the day numbers. The two
  // must use the same value, or the label and the row would differ in height.
  const height = useAllDayBandHeight(page);
  const { zoom } = useCalendarZoom();
  return (
    <View className="h-[260px] w-full overflow-hidden rounded-md border border-outline-200">
      <WeekView
        direction="rtl"
        minutePrecision={15}
        page={page}
        zoom={zoom}
        initialScrollTime={[8, 0]}
        laneRules={calendarLaneRules}
        concreteTimeComponent={NoBlock}
        blockLabel={() => ''}
        backgroundComponent={GridRules}
        headerRowCell={WeekViewHeaderRowCell}
        allDayRowCell={WeekViewAllDayRowCell}
        corner={<AllDayLabel height={height} />}
        horizontalHeaderHeight={DAY_NUMBER_ROW_HEIGHT + height}
        verticalHeaderWidth={VERTICAL_HEADER_WIDTH}
      />
    </View>
  );
}

/**
 * The column passed to each cell is the date's index in the axis, which is also how the spans
 * count their days.
 */
function Band({ days, dayWidth, first }: { days: number; dayWidth: number; first?: number }) {
  // Rebuilt only for another length or first day, so the providers get the same objects on other
  // renders. An undefined `first` becomes 0 in pageOf.
  const page = useMemo(() => pageOf(days, first), [days, first]);
  return (
    <DayAxisProvider axis={page.axis}>
      <CalendarActiveTimesProvider value={page.spans}>
        <View className="flex-row border-outline-200 border-y">
          {page.axis.dates.map((date, column) => (
            <View key={date.getTime()} className="border-outline-200 border-e">
              <WeekViewAllDayRowCell column={column} cellWidth={dayWidth} />
            </View>
          ))}
        </View>
      </CalendarActiveTimesProvider>
    </DayAxisProvider>
  );
}

/** The all-day row of a calendar, in several widths. */
export const AllDaySection = () => (
  <CalendarViewer>
    <Week />
    <Sample title="أسبوع ضيّق">
      <Band days={7} dayWidth={90} />
    </Sample>
    <Sample title="أسبوع الهاتف، ويومه">
      <Band days={7} dayWidth={43} />
      <Band days={1} dayWidth={305} first={2} />
    </Sample>
  </CalendarViewer>
);
