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
const IsBesideContext = createContext(false);

export const CalendarStateProvider = CalendarStateContext.Provider;
export const GridProvider = GridContext.Provider;
export const CalendarActiveTimesProvider = ActiveTimesContext.Provider;
export const FixedLanesProvider = FixedLanesContext.Provider;
export const CalendarPendingTimesProvider = PendingTimesContext.Provider;
export const IsBesideProvider = IsBesideContext.Provider;

export const DayAxisProvider = ({ axis, children }: { axis: DayAxis; children: ReactNode }) => (
  <DayAxisContext.Provider value={axis}>{children}</DayAxisContext.Provider>
);

const required = <Value,>(value: Value | null, hook: string, provider = 'WeekView'): Value => {
  if (value === null) throw new Error(`${hook} must be used within a ${provider}`);
  return value;
};

export const useCalendar$ = () => required(useContext(CalendarStateContext), 'useCalendar$', 'CalendarStateProvider');

export const useGrid$ = () => required(useContext(GridContext), 'useGrid$', 'GridProvider');

/** The items of the page in which the caller is rendered. */
export const useCalendarActiveTimes = <Meta,>() =>
  required(useContext(ActiveTimesContext), 'useCalendarActiveTimes') as readonly DayTimeSpan<Meta>[];
/** The fixed lanes of that page; undefined where it has none. */
export const useFixedLanes = <Lanes extends FixedLanes>() => useContext(FixedLanesContext) as Lanes | undefined;
/** Items that the user has begun to create, as in `pendingCreationTimes`. */
export const useCalendarPendingTimes = () => required(useContext(PendingTimesContext), 'useCalendarPendingTimes');

/** Whether the caller is on a page beside the shown one: its controls must not be stops for Tab. */
export const useIsBeside = () => useContext(IsBesideContext);

/** The days of the page in which the caller is rendered. */
export const useDayAxis = () => required(useContext(DayAxisContext), 'useDayAxis');
