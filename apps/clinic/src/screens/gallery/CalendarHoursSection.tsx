/*
 * Renders a calendar with made-up items beside three toggles: whose schedule applies, whether
 * prayer times are published, and whether the hours outside work are cut off. The schedules are
 * built once when the module loads, and an effect copies the chosen one into observables shared
 * with the calendar code. The start date feeds the day axis, the axis picks the page of items, and
 * paging writes a new start date. The overlay is handed over as a component without props from
 * here, so it reaches the section through observables and the day axis context.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { startOfWeek } from 'date-fns';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useDayAxis } from '#/components/calendar/calendarContext';
import { DAY_NUMBER_ROW_HEIGHT, VERTICAL_HEADER_WIDTH } from '#/components/calendar/cells/gridLook';
import { WeekViewHeaderRowCell } from '#/components/calendar/cells/WeekViewHeaderRowCell';
import type { DayTimeSpan } from '#/components/calendar/dayTime';
import { WeekView } from '#/components/calendar/WeekView';
import { useCalendarZoom } from '#/components/calendar/zoom/useCalendarZoom';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { useIsMobile } from '#/components/viewport';
import { GridBackground } from '../calendar/background/GridBackground';
import { OffDayAffordanceOverlay, type OffDayMarker } from '../calendar/background/OffDayAffordanceOverlay';
import { OffHoursAffordanceOverlay } from '../calendar/background/OffHoursAffordanceOverlay';
import { usePublishPrayerTimes } from '../calendar/prayerTimes/usePublishPrayerTimes';
import { hideOffDays$, workSchedule$, workScheduleMember$ } from '../calendar/workHours/calendarHours';
import { useCalendarDayAxis } from '../calendar/workHours/useCalendarDayAxis';
import { buildWorkScheduleState, intersectWithMember } from '../calendar/workHours/workSchedule';
import { ItemBlock } from './week/ItemBlock';
import type { Item } from './week/madeUpItems';
import { useItems } from './week/useItems';

/**
 * Gives six weekdays the same periods and leaves Friday without a row. Two periods therefore make
 * 12 rows, two for each day from Saturday to Thursday.
 */
const week = (...periods: readonly (readonly [startsAt: string, endsAt: string])[]) =>
  buildWorkScheduleState(
    ['saturday', 'sunday', 'monday', 'tuesday', 'wednesday', 'thursday'].flatMap((dayOfWeek) =>
      periods.map(([startsAt, endsAt]) => ({ dayOfWeek, startsAt, endsAt })),
    ),
  );
const CLINIC = week(['09:00', '13:00'], ['16:00', '20:00']);
const LINA = intersectWithMember(CLINIC, week(['10:00', '18:00']));
const DAMASCUS = { country: 'SY', timeZone: 'Asia/Damascus', latitude: 33.5138, longitude: 36.2765 };
const FRIDAY = 5;
const ITEMS_A_WEEK = 10;

/**
 * Kept at module level because the toggle in the section and the overlay inside the calendar both
 * read and write it. For the same reason its value survives when the section unmounts.
 */
const hidesOffHours$ = observable(false);

/**
 * Items without meta or a title get an empty label instead of undefined.
 */
const labelOf = ({ meta }: DayTimeSpan<Item>) => meta?.title ?? '';

function Overlay() {
  const { dates } = useDayAxis();
  const hidesOffHours = useValue(hidesOffHours$);
  // getDay() counts from Sunday as 0, whatever day the week starts on, so Friday is 5. The result
  // is -1 when the axis has no Friday column, and that alone decides below between folding and
  // expanding; the overlay keeps no folded state of its own.
  const friday = dates.findIndex((date) => date.getDay() === FRIDAY);
  // Key and testID join direction and column, so the two fold markers shown together stay
  // distinct. With dates running from Saturday to Friday, friday is 6 and the markers get the keys
  // fold6 and fold7. The fold branch reads friday directly, so a fold marker may be made only when
  // a Friday was found.
  const marker = (atColumn: number, half: OffDayMarker['half'], direction: OffDayMarker['direction']) => ({
    ...{ key: `${direction}${atColumn}`, testID: `off-day-${direction}-${atColumn}`, atColumn, half, direction },
    label: direction === 'fold' ? 'إخفاء أيام العطلة' : 'إظهار أيام العطلة (موعد واحد)',
    highlightColumns: direction === 'fold' ? [friday, friday + 1] : [atColumn],
  });
  return (
    <>
      <OffDayAffordanceOverlay
        markers={
          friday < 0
            ? [marker(dates.length, 'start', 'expand')]
            : [marker(friday, 'end', 'fold'), marker(friday + 1, 'start', 'fold')]
        }
        onActivate={(direction) => hideOffDays$.set(direction === 'fold')}
      />
      {hidesOffHours && (
        <OffHoursAffordanceOverlay
          markers={[
            { edge: 'top', label: 'إظهار الساعات خارج أوقات الدوام', testID: 'off-hours-top' },
            { edge: 'bottom', label: 'إظهار الساعات خارج أوقات الدوام', testID: 'off-hours-bottom' },
          ]}
          onActivate={() => hidesOffHours$.set(false)}
        />
      )}
    </>
  );
}

/** A calendar with the working hours and prayer times of a made-up clinic. */
export function CalendarHoursSection() {
  const isMobile = useIsMobile();
  // The lazy initialiser keeps one Date for the life of the component, so the items do not get a
  // new reference day with each render.
  const [today] = useState(() => new Date());
  // Wide screens start on the Saturday on or before today: Wednesday 7 January 2026 gives Saturday
  // 3 January. On mobile the single column starts at today. The initial value is read only at
  // mount, so a later change of isMobile alters the number of columns but not this date.
  const [date, setDate] = useState(isMobile ? today : startOfWeek(today, { weekStartsOn: 6 }));
  const [whose, setWhose] = useState<'clinic' | 'lina'>('clinic');
  const [prayers, setPrayers] = useState<'shown' | 'hidden'>('shown');
  const hidesOffHours = useValue(hidesOffHours$);
  const items = useItems(today, ITEMS_A_WEEK);
  const { zoom } = useCalendarZoom();
  // Schedule and member are set together so that they always describe the same choice; a null
  // member stands for the clinic as a whole.
  useEffect(() => {
    workSchedule$.set(whose === 'lina' ? LINA : CLINIC);
    workScheduleMember$.set(whose === 'lina' ? { userId: 'lina', name: 'لينا' } : null);
  }, [whose]);
  usePublishPrayerTimes(prayers === 'shown' ? DAMASCUS : null);
  // scheduleReady can be fixed to true because the schedules are constants and nothing has to load
  // first.
  const { axis, axisAt } = useCalendarDayAxis({
    originDate: date,
    numColumns: isMobile ? 1 : 7,
    enabled: true,
    scheduleReady: true,
  });
  // The neighbours come from the same previousOrigin and nextOrigin that onPageChange stores, so
  // the page moved to is the one already supplied beside the current one. Only the sign of delta
  // counts. The reduced range runs from minute 540 to 1200, the clinic's first opening to its last
  // closing, so the break from 13:00 to 16:00 stays visible, and the range is the same for either
  // schedule.
  return (
    <View className="gap-3">
      <View className="flex-row flex-wrap gap-3">
        <QuickActionPillSegmentedToggle
          testID="hours-whose"
          label="الدوام"
          value={whose}
          onChange={setWhose}
          options={[
            { value: 'clinic', label: 'العيادة' },
            { value: 'lina', label: 'لينا' },
          ]}
        />
        <QuickActionPillSegmentedToggle
          testID="hours-prayers"
          label="أوقات الصلاة"
          value={prayers}
          onChange={setPrayers}
          options={[
            { value: 'shown', label: 'ظاهرة' },
            { value: 'hidden', label: 'مخفية' },
          ]}
        />
        <QuickActionPillSegmentedToggle
          testID="hours-shown"
          label="الساعات"
          value={hidesOffHours ? 'open' : 'all'}
          onChange={(value) => hidesOffHours$.set(value === 'open')}
          options={[
            { value: 'all', label: 'كلّها' },
            { value: 'open', label: 'الدوام وحده' },
          ]}
        />
      </View>
      <View className="h-[700px] overflow-hidden rounded-md border border-outline-200">
        <WeekView<Item>
          testID="hours"
          direction="rtl"
          minutePrecision={15}
          page={items.pageOf(axis)}
          neighbours={{
            previous: items.pageOf(axisAt(axis.previousOrigin())),
            next: items.pageOf(axisAt(axis.nextOrigin())),
          }}
          onPageChange={(delta) => setDate(delta > 0 ? axis.nextOrigin() : axis.previousOrigin())}
          zoom={zoom}
          visibleTimeRange={hidesOffHours ? { startMinute: 9 * 60, endMinute: 20 * 60 } : undefined}
          initialScrollTime={[8, 30]}
          concreteTimeComponent={ItemBlock}
          blockLabel={labelOf}
          backgroundComponent={GridBackground}
          overlayComponent={Overlay}
          headerRowCell={WeekViewHeaderRowCell}
          horizontalHeaderHeight={DAY_NUMBER_ROW_HEIGHT}
          verticalHeaderWidth={VERTICAL_HEADER_WIDTH}
        />
      </View>
    </View>
  );
}
