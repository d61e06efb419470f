import type { DayAxis } from '#/components/calendar/dayAxis';
import { MINUTES_OF_DAY, minuteOfDay } from '#/components/calendar/dayTime';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { isAllDayCalendarItem } from '../items/calendarItemKinds';
import type { WorkScheduleState } from '../workHours/workSchedule';
import type { VisibleTimeRange } from './hiddenTime';

/** 07:30, where no hours are kept. */
const DEFAULT_SCROLL_MINUTE = 450;

/** From the first working hour of the week to its last, the same on every page; undefined if that is the whole day. */
export const workingHoursOf = ({ byDay }: WorkScheduleState): VisibleTimeRange | undefined => {
  const periods = byDay.flat();
  if (periods.length === 0) return undefined;
  const startMinute = Math.floor(Math.min(...periods.map(({ start }) => start)) / 60) * 60;
  const endMinute = Math.ceil(Math.max(...periods.map(({ end }) => end)) / 60) * 60;
  return startMinute > 0 || endMinute < MINUTES_OF_DAY ? { startMinute, endMinute } : undefined;
};

/** Whether anybody works on the shown days. */
export const isOpenOn = ({ dates }: DayAxis, { hasSchedule, byDay }: WorkScheduleState) =>
  !hasSchedule || dates.some((date) => byDay[date.getDay()]?.length);

type Options = {
  /** Whether the hours of work are known. */
  ready: boolean;
  schedule: WorkScheduleState;
  axis: DayAxis;
  items: readonly CalendarItemSpan[];
};

/** The time at which the calendar opens: when work begins, or what stands before that. */
export const computeInitialScrollTime = ({ ready, schedule, axis, items }: Options): [number, number] | null => {
  if (!ready) return null;
  const starts = axis.dates.flatMap((date) => schedule.byDay[date.getDay()]?.[0]?.start ?? []);
  const workStart = starts.length > 0 ? Math.min(...starts) : DEFAULT_SCROLL_MINUTE;
  const itemStarts = items
    .filter((item) => !isAllDayCalendarItem(item) && axis.dates[item.start.day])
    .map(({ start }) => minuteOfDay(start));
  const minute = Math.max(0, Math.min(workStart, ...itemStarts));
  return [Math.floor(minute / 60), minute % 60];
};
