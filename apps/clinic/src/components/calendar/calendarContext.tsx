import { type Observable, observable } from '@legendapp/state';
import { createContext, type ReactNode, useContext } from 'react';
import type { CalendarState, GridState } from './calendarState';
import type { DayAxis } from './dayAxis';
import type { DayTimeSpan } from './dayTime';
import type { FixedLanes } from './pageLayout';

export const createCalendarState = (initial: CalendarState) => observable(initial);
export const createGridState = (initial: GridState) => observable(initial);

const CalendarStateContext = createContext<Observable<CalendarState> | null>(null);
const GridContext = createContext<Observable<GridState> | null>(null);
const DayAxisContext = createContext<DayAxis | null>(null);
const ActiveTimesContext = createContext<readonly DayTimeSpan[] | null>(null);
const FixedLanesContext = createContext<FixedLanes | undefined>(undefined);
const PendingTimesContext = createContext<readonly DayTimeSpan[] | null>(null);

export const CalendarStateProvider = CalendarStateContext.Provider;
export const GridProvider = GridContext.Provider;
export const CalendarActiveTimesProvider = ActiveTimesContext.Provider;
export const FixedLanesProvider = FixedLanesContext.Provider;
export const CalendarPendingTimesProvider = PendingTimesContext.Provider;

export const DayAxisProvider = ({ axis, children }: { axis: DayAxis; children: ReactNode }) => (
  <DayAxisContext.Provider value={axis}>{children}</DayAxisContext.Provider>
);

const given = <Value,>(value: Value | null, hook: string, provider = 'WeekView'): Value => {
  if (value === null) throw new Error(`${hook} must be used within a ${provider}`);
  return value;
};

export const useCalendar$ = () => given(useContext(CalendarStateContext), 'useCalendar$', 'CalendarStateProvider');

export const useGrid$ = () => given(useContext(GridContext), 'useGrid$', 'GridProvider');

/** What the page shows that this stands on. */
export const useCalendarActiveTimes = <Meta,>() =>
  given(useContext(ActiveTimesContext), 'useCalendarActiveTimes') as readonly DayTimeSpan<Meta>[];
/** The lanes of that page, as its owner gave them. */
export const useFixedLanes = <Lanes extends FixedLanes>() => useContext(FixedLanesContext) as Lanes | undefined;
/** What is being made there. */
export const useCalendarPendingTimes = () => given(useContext(PendingTimesContext), 'useCalendarPendingTimes');

/** The days of the page that this stands on. */
export const useDayAxis = () => given(useContext(DayAxisContext), 'useDayAxis');
