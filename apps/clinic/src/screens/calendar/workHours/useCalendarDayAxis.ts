import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { type AxisOptions, createAxisAt } from '#/components/calendar/createAxisAt';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { hideOffDays$, workSchedule$ } from './calendarHours';
import { ALL_DAYS_OPEN, openDayMaskFromSchedule } from './workSchedule';

type Options = Pick<AxisOptions, 'numColumns' | 'columnsMeaning'> & {
  originDate: Date;
  /** Whether days may be hidden at all. */
  enabled: boolean;
  /** Whether the working hours have loaded. Days that are hidden before might have to reappear. */
  scheduleReady: boolean;
};

/** The days that the calendar shows, with or without non-working ones. */
export const useCalendarDayAxis = ({ originDate, numColumns, columnsMeaning, enabled, scheduleReady }: Options) => {
  const weekStartsOn = useWeekStartsOn();
  const isHiding = useValue(hideOffDays$);
  const mask = openDayMaskFromSchedule(useValue(workSchedule$));
  /** The working days; null if there are no others that could be hidden. */
  const openMask = enabled && scheduleReady && mask > 0 && mask < ALL_DAYS_OPEN ? mask : null;
  const axisAt = useMemo(
    () => createAxisAt({ numColumns, columnsMeaning, openMask: isHiding ? openMask : null, weekStartsOn }),
    [numColumns, columnsMeaning, isHiding, openMask, weekStartsOn],
  );
  return { axis: axisAt(originDate), axisAt, openMask };
};
