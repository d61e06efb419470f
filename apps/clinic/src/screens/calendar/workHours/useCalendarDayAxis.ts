import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { type AxisOptions, createAxisAt } from '#/components/calendar/createAxisAt';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { hideOffDays$, workSchedule$ } from './calendarHours';
import { ALL_DAYS_OPEN, openDayMaskFromSchedule } from './workSchedule';

type Options = Pick<AxisOptions, 'numColumns' | 'columnsMeaning'> & {
  originDate: Date;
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
  const axisAt = useMemo(
    () => createAxisAt({ numColumns, columnsMeaning, openMask: isHiding ? openMask : null, weekStartsOn }),
    [numColumns, columnsMeaning, isHiding, openMask, weekStartsOn],
  );
  return { axis: axisAt(originDate), axisAt, openMask };
};
