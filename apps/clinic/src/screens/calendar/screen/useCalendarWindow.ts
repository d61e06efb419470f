import { useValue } from '@legendapp/state/react';
import { differenceInCalendarDays } from 'date-fns';
import { useIsFocused } from 'expo-router';
import { useCallback, useEffect, useMemo } from 'react';
import { calendarColumnsPreference$ } from '#/components/calendar/zoom/zoomSettings';
import { useToday } from '#/components/dates/useToday';
import { useBackPress } from '#/components/useBackPress';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { type PlainDate, plainDateToDate } from '#/utils/plainDates';
import { calendarViewParsers, deriveCalendarConfig } from '../filters/calendarView';
import { hideOffDays$ } from '../workHours/calendarHours';
import { useCalendarDayAxis } from '../workHours/useCalendarDayAxis';
import type { useCalendarColumns } from './useCalendarColumns';

const VIEWS = ['day', 'month', 'week', 'custom'] as const;
const DAYS_OF_WEEK = 7;

type Options = Pick<ReturnType<typeof useCalendarColumns>, 'columns' | 'numColumns'> & {
  /** A list shows one day, whichever. */
  isAgenda: boolean;
  /** Whether the hours of work are known. */
  scheduleReady: boolean;
};

/** The days that the calendar shows, and the ways to others. They stand in the address. */
export const useCalendarWindow = ({ columns, numColumns, isAgenda, scheduleReady }: Options) => {
  const [view, setView] = useUrlState(calendarViewParsers);
  const today = useToday();
  const asked = deriveCalendarConfig(view);
  const originDate = useMemo(() => plainDateToDate(today), [today]);
  const isSingle = isAgenda || numColumns === 1 || asked?.numColumns === 1;
  const hiding = { enabled: !isAgenda, scheduleReady };
  const single = useCalendarDayAxis({ originDate: asked?.originDate ?? originDate, numColumns: 1, ...hiding });
  /** Those among which a day was opened, too. */
  const several = useCalendarDayAxis({
    originDate: deriveCalendarConfig({ ...view, day: null })?.originDate ?? originDate,
    numColumns,
    columnsMeaning: columns.isAuto ? 'calendar-days' : 'visible-columns',
    ...hiding,
  });
  const { axis, axisAt, openMask } = isSingle ? single : several;

  const isHidingDays = useValue(hideOffDays$);
  /** Shows the days around a date, in the view that is there. */
  const goToDate = useCallback(
    (date: Date) => setView((current) => ({ [VIEWS.find((name) => current[name]) ?? 'custom']: date })),
    [setView],
  );
  const turn = useCallback(
    (delta: 1 | -1) => goToDate(delta > 0 ? axis.nextOrigin() : axis.previousOrigin()),
    [axis, goToDate],
  );

  const isOpenedDay = view.day !== null && !isAgenda && numColumns > 1;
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

  // A link to a day shows that day alone, until the user says how many they want to see.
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
    /** What a picker can't offer: it is left out. */
    isDateUnavailable: useCallback(
      (date: PlainDate) => isHidingDays && openMask !== null && !(openMask & (1 << (date.dayOfWeek % DAYS_OF_WEEK))),
      [isHidingDays, openMask],
    ),
    goToDate,
    turn,
    /** Shows one of several days alone, and then again those around it. Absent where there is only one. */
    toggleDay: numColumns > 1 && !isAgenda ? toggleDay : undefined,
    /** Given while one is shown alone. */
    leaveDay: isOpenedDay ? leaveDay : undefined,
  };
};
