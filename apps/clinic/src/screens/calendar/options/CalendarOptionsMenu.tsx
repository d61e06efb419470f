import type { Observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { DEFAULT_ZOOM_CELL_HEIGHT, MAX_ZOOM_CELL_HEIGHT } from '#/components/calendar/zoom/cellHeights';
import type { ResolvedCalendarColumns } from '#/components/calendar/zoom/columnChoices';
import { setColumnPreference } from '#/components/calendar/zoom/zoomSettings';
import { IconButton } from '#/components/IconButton';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import type { OpenState } from '#/components/layers/useOpenState';
import { NotificationDot } from '#/components/NotificationDot';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { hideOffDays$, hideOffHours$ } from '../workHours/calendarHours';
import { PrayerTimesOption, type PrayerTimesRow } from './PrayerTimesOption';
import { StepperSplitButton } from './StepperSplitButton';

const TITLE = 'خيارات التقويم';

type ZoomProps = {
  onZoomIn: () => void;
  onZoomOut: () => void;
  onZoomReset: () => void;
  onZoomFit: () => void;
  shownCellHeight: number;
  /** The height at which the shown hours fit into the viewport; 0 until it is measured. */
  fitCellHeight: number;
  /** Whether the zoom is set to that height. */
  isFit: boolean;
};

type ColumnsProps = {
  columns: ResolvedCalendarColumns;
  renderedColumns: number;
  /** Returns from a day that was opened from a page of several. Absent otherwise. */
  leaveDay?: () => void;
};

type Props = ZoomProps &
  Pick<ColumnsProps, 'leaveDay'> & {
    /** Controls the menu from outside, where an entry must close it. */
    openState?: OpenState;
    /** Absent in a list, which has no columns and can't be zoomed. */
    columns?: ResolvedCalendarColumns;
    /** Absent where the day has room for its doctors side by side: then it is always a grid. */
    list?: { isShown: boolean; onChange: (isShown: boolean) => void };
    /** The number of columns that are shown now. */
    renderedColumns: number;
    isSingleDayView: boolean;
    showHideOffDays: boolean;
    showHideOffHours: boolean;
    /** Absent where prayers can't be shown. */
    prayerTimesRow?: PrayerTimesRow;
    /** A button that opens the clinic's working hours. */
    scheduleButton?: ReactNode;
    /** Whether the clinic has no working hours yet. */
    scheduleUnset?: boolean;
    exportButton?: ReactNode;
  };

const Zoom = ({ onZoomIn, onZoomOut, onZoomReset, onZoomFit, shownCellHeight, fitCellHeight, isFit }: ZoomProps) => {
  const { percentFormatter } = useLocale();
  return (
    <StepperSplitButton
      label="التكبير"
      autoLabel="ملاءمة"
      isAutoActive={isFit}
      onAuto={onZoomFit}
      valueLabel={percentFormatter.format(shownCellHeight / DEFAULT_ZOOM_CELL_HEIGHT)}
      valueAccessibilityLabel="الحجم المعتاد"
      onValue={onZoomReset}
      decAccessibilityLabel="تصغير"
      canDec={!isFit && shownCellHeight > fitCellHeight}
      onDec={onZoomOut}
      incAccessibilityLabel="تكبير"
      canInc={shownCellHeight < MAX_ZOOM_CELL_HEIGHT}
      onInc={onZoomIn}
      testID="calendar-zoom"
    />
  );
};

const Columns = ({ columns: { isAuto, autoCount, capacity }, renderedColumns, leaveDay }: ColumnsProps) => {
  const { numberFormatter } = useLocale();
  return (
    <StepperSplitButton
      label="عدد الأيام"
      isAutoActive={isAuto && !leaveDay}
      onAuto={() => {
        setColumnPreference(autoCount, 'auto');
        leaveDay?.();
      }}
      valueLabel={numberFormatter.format(renderedColumns)}
      decAccessibilityLabel="أيام أقل"
      canDec={renderedColumns > 1}
      onDec={() => setColumnPreference(autoCount, renderedColumns - 1)}
      incAccessibilityLabel="أيام أكثر"
      canInc={renderedColumns < capacity}
      onInc={() => setColumnPreference(autoCount, renderedColumns + 1)}
      testID="calendar-columns"
    />
  );
};

type SettingProps = { label: string; setting$: Observable<boolean>; testID: string };

const Setting = ({ label, setting$, testID }: SettingProps) => (
  <Checkbox
    label={label}
    isChecked={useValue(setting$)}
    onChange={(isWanted) => setting$.set(isWanted)}
    testID={testID}
  />
);

/** The menu of the calendar's display options, working hours and export. */
export const CalendarOptionsMenu = ({
  openState,
  columns,
  list,
  renderedColumns,
  leaveDay,
  isSingleDayView,
  showHideOffDays,
  showHideOffHours,
  prayerTimesRow,
  scheduleButton,
  scheduleUnset = false,
  exportButton,
  ...zoom
}: Props) => (
  <ResponsiveLayer
    {...openState}
    title={TITLE}
    isAnchored
    placement="bottom"
    size="xs"
    testID="calendar-options"
    trigger={(props) => (
      <NotificationDot show={scheduleUnset && Boolean(scheduleButton)} dotClassName="end-2.5 top-2.5">
        <IconButton {...props} icon={EllipsisVertical} label={TITLE} testID="calendar-options-trigger" />
      </NotificationDot>
    )}
  >
    {columns && (
      <View className="gap-2">
        <Zoom {...zoom} />
        <Columns columns={columns} renderedColumns={renderedColumns} leaveDay={leaveDay} />
      </View>
    )}
    <View className="mt-2">
      {list && (
        <Checkbox label="عرض اليوم كقائمة" isChecked={list.isShown} onChange={list.onChange} testID="calendar-list" />
      )}
      {showHideOffDays && (
        <Setting
          label={isSingleDayView ? 'تخطّي أيام العطلة' : 'إخفاء أيام العطلة'}
          setting$={hideOffDays$}
          testID="calendar-hide-off-days"
        />
      )}
      {showHideOffHours && (
        <Setting label="إخفاء الساعات خارج الدوام" setting$={hideOffHours$} testID="calendar-hide-off-hours" />
      )}
      {prayerTimesRow && <PrayerTimesOption {...prayerTimesRow} />}
    </View>
    {(scheduleButton || exportButton) && (
      <View className={mergeClasses('items-start', columns && 'mt-2 border-outline-200 border-t pt-2')}>
        {scheduleButton}
        {exportButton}
      </View>
    )}
  </ResponsiveLayer>
);
