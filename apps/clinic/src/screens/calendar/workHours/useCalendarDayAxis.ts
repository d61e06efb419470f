import { useValue } from '@legendapp/state/react';
import { startOfDay } from 'date-fns';
import { useMemo } from 'react';
import { useWeekStartsOn } from '../../../library/locale/useWeekStartsOn';
import { type AxisWindow, buildCalendarDayAxis } from './buildCalendarDayAxis';
import { hideOffDays$, workSchedule$ } from './calendarHours';
import { ALL_DAYS_OPEN, openDayMaskFromSchedule } from './workSchedule';

type Options = Pick<AxisWindow, 'originDate' | 'numColumns' | 'columnsMeaning'> & {
  /** Whether days may be left out at all. */
  enabled: boolean;
  /** Days that are left out too early would come back. */
  scheduleReady: boolean;
};

/** The days that the calendar shows, with or without those on which nobody works. */
export const useCalendarDayAxis = ({ originDate, numColumns, columnsMeaning, enabled, scheduleReady }: Options) => {
  const weekStartsOn = useWeekStartsOn();
  const isHiding = useValue(hideOffDays$);
  const mask = openDayMaskFromSchedule(useValue(workSchedule$));
  /** The open days, if there are closed ones that can be left out. */
  const openMask = enabled && scheduleReady && mask > 0 && mask < ALL_DAYS_OPEN ? mask : null;
  const day = startOfDay(originDate).getTime();

  const axisAt = useMemo(() => {
    const shownMask = isHiding ? openMask : null;
    return (date: Date) =>
      buildCalendarDayAxis({ originDate: date, numColumns, columnsMeaning, openMask: shownMask, weekStartsOn });
  }, [numColumns, columnsMeaning, isHiding, openMask, weekStartsOn]);
  const axis = useMemo(() => axisAt(new Date(day)), [axisAt, day]);
  return { axis, axisAt, openMask };
};
