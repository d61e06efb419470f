import { memo } from 'react';
import { View } from 'react-native';
import { dayPercent } from '../../../components/calendar/cells';
import { useColumnDayProfile } from './useColumnDayProfile';

/** A day's column, darker where nobody works. */
export const DayColumnBackground = memo(({ date, column }: { date: Date; column: number }) => {
  const { nonWorkingRanges, numRows } = useColumnDayProfile(date);
  return (
    <View testID={`week-view-column-bg-c${column}`} className="flex-1">
      {nonWorkingRanges.map(({ from, to }) => (
        <View
          key={from}
          className="absolute start-0 end-0 bg-background-100"
          style={{ top: dayPercent(from, numRows), height: dayPercent(to - from, numRows) }}
        />
      ))}
    </View>
  );
});
