import { useCallback, useState } from 'react';
import type { DayAxis } from '#/components/calendar/dayAxis';
import { minuteOfDay } from '#/components/calendar/dayTime';
import type { WeekViewProps } from '#/components/calendar/weekView.types';
import { flashCalendarBlock } from '#/records/appointments/calendarFlashes';
import type { CalendarRevealRequest } from '../agenda/AgendaView';
import type { SearchJumpTarget } from '../search/searchRowWhen';
import { hideOffDays$, hideOffHours$ } from '../workHours/calendarHours';

type Options = {
  axis: DayAxis;
  /** The working days; null if there are no others that could be hidden. */
  openMask: number | null;
  visibleTimeRange: WeekViewProps['visibleTimeRange'];
  goToDate: (date: Date) => void;
  goToToday: () => void;
  /** Whether a list is shown instead of the grid. */
  isAgenda: boolean;
};

const currentTime = () => {
  const now = new Date();
  return { hours: now.getHours(), minutes: now.getMinutes() };
};

/** Scrolls to an item and highlights it, showing its day or hour if that is hidden; or scrolls to the current time. */
export const useReveal = ({ axis, openMask, visibleTimeRange, goToDate, goToToday, isAgenda }: Options) => {
  const [revealRequest, setRevealRequest] = useState<CalendarRevealRequest>();
  const [scrollToTimeRequest, setScrollToTimeRequest] = useState<WeekViewProps['scrollToTimeRequest']>(null);
  const reveal = useCallback(
    ({ key, date, isAllDay }: SearchJumpTarget) => {
      const isClosed = openMask !== null && !(openMask & (1 << date.getDay()));
      if (isClosed) hideOffDays$.set(false);
      if (axis.columnForDate(date) < 0) goToDate(date);
      if (!isAllDay) {
        const time = { hours: date.getHours(), minutes: date.getMinutes() };
        const minute = minuteOfDay({ day: 0, ...time });
        const { startMinute = 0, endMinute = Number.POSITIVE_INFINITY } = visibleTimeRange ?? {};
        if (minute < startMinute || minute >= endMinute) hideOffHours$.set(false);
        setScrollToTimeRequest(time);
      }
      setRevealRequest({ key: `${key} ${Date.now()}`, id: key });
      flashCalendarBlock(key);
    },
    [axis, openMask, visibleTimeRange, goToDate],
  );

  const showNow = useCallback(() => {
    goToToday();
    setScrollToTimeRequest(currentTime());
  }, [goToToday]);

  // When today's list is replaced by the grid, as by a filter, the user stays at the current time, where the list
  // began.
  const [wasAgenda, setWasAgenda] = useState(isAgenda);
  if (wasAgenda !== isAgenda) {
    setWasAgenda(isAgenda);
    if (wasAgenda && axis.columnForDate(new Date()) >= 0) setScrollToTimeRequest(currentTime());
  }
  return { reveal, showNow, revealRequest, scrollToTimeRequest };
};
