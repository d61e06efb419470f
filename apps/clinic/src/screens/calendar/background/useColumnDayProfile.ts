/*
 * Gives a day's column the profile of its weekday, computed anew when the work schedule or the
 * grid's row count changes.
 */
import { useValue } from '@legendapp/state/react';
import { useGrid$ } from '#/components/calendar/calendarContext';
import { workSchedule$ } from '../workHours/calendarHours';
import { getDayProfile } from '../workHours/dayProfile';

export const useColumnDayProfile = (date: Date) => {
  const numRows = useValue(useGrid$().numRows);
  return { numRows, ...getDayProfile(useValue(workSchedule$), date.getDay(), numRows) };
};
