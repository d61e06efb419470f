import { useValue } from '@legendapp/state/react';
import { differenceInCalendarDays } from 'date-fns';
import { useCallback, useEffect, useMemo } from 'react';
import { calendarColumnsPreference$ } from '#/components/calendar/zoom/zoomSettings';
import { useToday } from '#/components/dates/useToday';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { type PlainDate, plainDateToDate } from '#/utils/plainDates';
import { calendarViewParsers, deriveCalendarConfig } from '../filters/calendarView';
import { hideOffDays$ } from '../workHours/calendarHours';
import { useCalendarDayAxis } from '../workHours/useCalendarDayAxis';
import { useCalendarColumns } from './useCalendarColumns';

const VIEWS = ['day', 'month', 'week', 'custom'] as const;
const DAYS_OF_WEEK = 7;

/** A list is scrolled, and has no pages to turn. Whole weeks would begin before the day that was chosen. */
const AGENDA_DAYS = 30;

type Options = {
  isAgenda: boolean;
  /** Whether the hours of work are known. */
  scheduleReady: boolean;
};

/** The days that the calendar shows, and the ways to others. They stand in the address. */
export const useCalendarWindow = ({ isAgenda, scheduleReady }: Options) => {
  const [view, setView] = useUrlState(calendarViewParsers);
  const today = useToday();
  const { columns, numColumns } = useCalendarColumns();
  const asked = deriveCalendarConfig(view);
  const isDay = asked?.numColumns === 1;
  const originDate = useMemo(() => plainDateToDate(today), [today]);
  const { axis, axisAt, openMask } = useCalendarDayAxis({
    originDate: asked?.originDate ?? originDate,
    numColumns: isAgenda ? AGENDA_DAYS : isDay ? 1 : numColumns,
    columnsMeaning: isDay || columns.isAuto ? 'calendar-days' : 'visible-columns',
    enabled: !isAgenda,
    scheduleReady,
  });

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
    columns,
    isWeekWindow: differenceInCalendarDays(axis.rangeEnd, axis.rangeStart) === DAYS_OF_WEEK - 1,
    /** What a picker can't offer: it is left out. */
    isDateUnavailable: useCallback(
      (date: PlainDate) => isHidingDays && openMask !== null && !(openMask & (1 << (date.dayOfWeek % DAYS_OF_WEEK))),
      [isHidingDays, openMask],
    ),
    goToDate,
    turn,
  };
};
