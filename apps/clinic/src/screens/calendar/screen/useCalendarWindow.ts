import { useValue } from '@legendapp/state/react';
import { differenceInCalendarDays } from 'date-fns';
import { useIsFocused } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { calendarColumnsPreference$ } from '#/components/calendar/zoom/zoomSettings';
import { useToday } from '#/components/dates/useToday';
import { useBackPress } from '#/components/useBackPress';
import { clearKeys } from '#/library/lists/selections';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { type PlainDate, plainDateToDate } from '#/utils/plainDates';
import { calendarViewParsers, deriveCalendarConfig } from '../filters/calendarView';
import { hideOffDays$ } from '../workHours/calendarHours';
import { useCalendarDayAxis } from '../workHours/useCalendarDayAxis';
import type { useCalendarColumns } from './useCalendarColumns';

const VIEWS = ['day', 'month', 'week', 'custom'] as const;
const DAYS_OF_WEEK = 7;

type Options = Pick<ReturnType<typeof useCalendarColumns>, 'columns' | 'numColumns'> & {
  /** Whether a list is shown, which has one day. */
  isAgenda: boolean;
  /** Whether the working hours have loaded. */
  scheduleReady: boolean;
};

/** The shown days, which are stored in the address, and functions that change them. */
export const useCalendarWindow = ({ columns, numColumns, isAgenda, scheduleReady }: Options) => {
  const [view, setView] = useUrlState(calendarViewParsers);
  const today = useToday();
  const asked = deriveCalendarConfig(view);
  // Not memoized: in another time zone, the same day begins at another moment.
  const originDate = plainDateToDate(today);
  const isSingle = isAgenda || numColumns === 1 || asked?.numColumns === 1;
  const hiding = { enabled: !isAgenda, scheduleReady };
  const single = useCalendarDayAxis({ originDate: asked?.originDate ?? originDate, numColumns: 1, ...hiding });
  /** The page of several days, also while one of them is shown alone. */
  const several = useCalendarDayAxis({
    originDate: deriveCalendarConfig({ ...view, day: null })?.originDate ?? originDate,
    numColumns,
    columnsMeaning: columns.isAuto ? 'calendar-days' : 'visible-columns',
    ...hiding,
  });
  const { axis, axisAt, openMask } = isSingle ? single : several;

  const isHidingDays = useValue(hideOffDays$);
  /** Shows the days around a date, in the current view. */
  const goToDate = useCallback(
    (date: Date) => setView((current) => ({ [VIEWS.find((name) => current[name]) ?? 'custom']: date })),
    [setView],
  );
  const turn = useCallback(
    (delta: 1 | -1) => goToDate(delta > 0 ? axis.nextOrigin() : axis.previousOrigin()),
    [axis, goToDate],
  );

  const isOpenedDay = view.day !== null && !isAgenda && numColumns > 1;
  /** Shows today, and after midnight the next day: an address without a date follows the clock. */
  const goToToday = useCallback(
    () => setView(isOpenedDay ? { day: new Date() } : clearKeys(VIEWS)),
    [isOpenedDay, setView],
  );
  const leaveDay = useCallback(() => {
    const { day } = view;
    const isAmongThem = day && several.axis.columnForDate(day) >= 0;
    setView({ day: null, ...(!isAmongThem && { month: null, week: null, custom: day }) });
  }, [view, several.axis, setView]);
  const toggleDay = useCallback(
    (date: Date) => (isOpenedDay ? leaveDay() : setView({ day: date })),
    [isOpenedDay, leaveDay, setView],
  );
  useBackPress(useIsFocused() && isOpenedDay, leaveDay);

  // A link to a day shows it alone, until the user chooses a number of days.
  useEffect(
    () =>
      calendarColumnsPreference$.onChange(() =>
        setView(({ day, month, week, custom }) => ({
          ...{ day: null, month: null, week: null },
          custom: day ?? month ?? week ?? custom,
        })),
      ),
    [setView],
  );

  return {
    axis,
    axisAt,
    openMask,
    isWeekWindow: differenceInCalendarDays(axis.rangeEnd, axis.rangeStart) === DAYS_OF_WEEK - 1,
    /** Whether a date picker must disable a date, since its day is hidden. */
    isDateUnavailable: useCallback(
      (date: PlainDate) => isHidingDays && openMask !== null && !(openMask & (1 << (date.dayOfWeek % DAYS_OF_WEEK))),
      [isHidingDays, openMask],
    ),
    goToDate,
    goToToday,
    turn,
    /** Shows one of several days alone, or returns to them. Undefined where there is only one. */
    toggleDay: numColumns > 1 && !isAgenda ? toggleDay : undefined,
    /** Returns to several days. Undefined unless one of them is shown alone. */
    leaveDay: isOpenedDay ? leaveDay : undefined,
  };
};
