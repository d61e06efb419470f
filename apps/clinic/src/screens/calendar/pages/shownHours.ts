import { isSameDay } from 'date-fns';
import type { DayAxis } from '#/components/calendar/dayAxis';
import { MINUTES_OF_DAY, minuteOfDay } from '#/components/calendar/dayTime';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { isAllDayCalendarItem } from '../items/calendarItemKinds';
import { nightEndOf, type WorkScheduleState } from '../workHours/workSchedule';
import type { VisibleTimeRange } from './hiddenTime';

/** 07:30, for days without working hours. */
const DEFAULT_SCROLL_MINUTE = 450;

/** The range of the week's working hours, the same on every page; undefined if that is the whole day. */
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
  /** Whether the working hours have loaded. */
  ready: boolean;
  schedule: WorkScheduleState;
  axis: DayAxis;
  items: readonly CalendarItemSpan[];
  now?: Date;
};

/**
 * The hours and minutes at which the calendar opens: the beginning of work, or of the first item if that is earlier.
 * What goes on after midnight from the evening before is no beginning, except for those who are at work then. Null until
 * the working hours have loaded.
 */
export const computeInitialScrollTime = ({
  ready,
  schedule,
  axis,
  items,
  now = new Date(),
}: Options): [number, number] | null => {
  if (!ready) return null;
  const ends = axis.dates.map((date) => nightEndOf(schedule, date.getDay()));
  const minuteNow = now.getHours() * 60 + now.getMinutes();
  const isNight = axis.dates.some((date, column) => isSameDay(date, now) && minuteNow < (ends[column] ?? 0));
  const nightEnds = isNight ? [] : ends;
  const starts = axis.dates.flatMap(
    (date, column) =>
      schedule.byDay[date.getDay()]?.find(({ start }) => start >= (nightEnds[column] ?? 0))?.start ?? [],
  );
  const hasBeginning = starts.length > 0;
  const workStart = hasBeginning ? Math.min(...starts) : DEFAULT_SCROLL_MINUTE;
  const itemStarts = items
    .filter((item) => !isAllDayCalendarItem(item) && axis.dates[item.start.day])
    // Where nothing but such a night is shown, its items are what people look for.
    .filter(({ start }) => !hasBeginning || minuteOfDay(start) >= (nightEnds[start.day] ?? 0))
    .map(({ start }) => minuteOfDay(start));
  const minute = Math.max(0, Math.min(workStart, ...itemStarts));
  return [Math.floor(minute / 60), minute % 60];
};
