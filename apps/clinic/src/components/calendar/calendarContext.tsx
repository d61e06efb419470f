import { type Observable, observable } from '@legendapp/state';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import type { MovingNumber } from '../moving/movingNumber';
import type { CalendarState, GridState } from './calendarState';
import { contiguousDayAxis, type DayAxis } from './dayAxis';
import type { DayTimeSpan } from './dayTime';

export const createCalendarState = (initial: CalendarState) => observable(initial);
export const createGridState = (initial: GridState) => observable(initial);

const CalendarStateContext = createContext<Observable<CalendarState> | null>(null);
const GridContext = createContext<Observable<GridState> | null>(null);
const LiveCellHeightContext = createContext<MovingNumber | null>(null);
const DayAxisContext = createContext<DayAxis | null>(null);
const ActiveTimesContext = createContext<readonly DayTimeSpan[] | null>(null);
const PendingTimesContext = createContext<readonly DayTimeSpan[] | null>(null);

export const CalendarStateProvider = CalendarStateContext.Provider;
export const GridProvider = GridContext.Provider;
export const LiveCellHeightProvider = LiveCellHeightContext.Provider;
export const CalendarActiveTimesProvider = ActiveTimesContext.Provider;
export const CalendarPendingTimesProvider = PendingTimesContext.Provider;

export const DayAxisProvider = ({ axis, children }: { axis: DayAxis; children: ReactNode }) => (
  <DayAxisContext.Provider value={axis}>{children}</DayAxisContext.Provider>
);

const given = <Value,>(value: Value | null, hook: string, provider = 'WeekView'): Value => {
  if (value === null) throw new Error(`${hook} must be used within a ${provider}`);
  return value;
};

export const useCalendarOptional$ = () => useContext(CalendarStateContext);
export const useCalendar$ = () => given(useCalendarOptional$(), 'useCalendar$', 'CalendarStateProvider');

export const useGrid$ = () => given(useContext(GridContext), 'useGrid$', 'GridProvider');

/** The grid as it was when this was first drawn: for what must not be drawn again when it changes. */
export const useGridContext = () => {
  const grid$ = useGrid$();
  return useMemo(() => ({ ...grid$.peek() }), [grid$]);
};

/** Of a row, also in the middle of a pinch. */
export const useLiveCellHeight = () => given(useContext(LiveCellHeightContext), 'useLiveCellHeight');

/** What the page shows that this stands on. */
export const useCalendarActiveTimes = <Meta,>() =>
  given(useContext(ActiveTimesContext), 'useCalendarActiveTimes') as readonly DayTimeSpan<Meta>[];
/** What is being made there. */
export const useCalendarPendingTimes = () => given(useContext(PendingTimesContext), 'useCalendarPendingTimes');

/** The days of the page that this stands on. */
export const useDayAxis = () => given(useContext(DayAxisContext), 'useDayAxis');

/** For a block, which is also drawn where there is no calendar: it then stands on a day of its own. */
export const useBlockDayAxis = (originDate?: Date) => {
  const page = useContext(DayAxisContext);
  const day = originDate?.getTime();
  const own = useMemo(() => (day === undefined ? null : contiguousDayAxis(new Date(day), 1)), [day]);
  return own ?? page;
};
