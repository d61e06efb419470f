/*
 * Shades the non-working hours of one day column, using the row ranges that useColumnDayProfile
 * derives from the date.
 */
import { memo } from 'react';
import { NonWorkingColumn } from '#/records/schedules/NonWorkingColumn';
import { useColumnDayProfile } from './useColumnDayProfile';

export const DayColumnBackground = memo(({ date, column }: { date: Date; column: number }) => {
  const { nonWorkingRanges, numRows } = useColumnDayProfile(date);
  return (
    <NonWorkingColumn nonWorkingRanges={nonWorkingRanges} numRows={numRows} testID={`week-view-column-bg-c${column}`} />
  );
});
