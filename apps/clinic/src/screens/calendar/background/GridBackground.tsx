import { useValue } from '@legendapp/state/react';
import { memo } from 'react';
import { View } from 'react-native';
import { useDayAxis, useGrid$ } from '../../../components/calendar/calendarContext';
import { GridRules } from '../../../components/calendar/cells/GridRules';
import { showsBoundaryText } from '../../../components/calendar/cells/gridLook';
import { PrayerTimesColumn } from '../prayerTimes/PrayerTimesColumn';
import { DayColumnBackground } from './DayColumnBackground';
import { DayColumnLabels } from './DayColumnLabels';

/** In narrower columns the texts would be cut off in their first word. */
const WIDE_ENOUGH = 90;

/** What lies behind the blocks of a page: when people work and pray, and the lines of the hours. */
export const GridBackground = memo(() => {
  const { dates } = useDayAxis();
  const grid$ = useGrid$();
  const hasText = useValue(() => {
    const { cellHeight, numRows, cellWidth } = grid$.get();
    return showsBoundaryText((cellHeight * numRows) / 24) && cellWidth >= WIDE_ENOUGH;
  });
  return (
    <>
      <View className="absolute inset-0 flex-row">
        {dates.map((date, column) => (
          <DayColumnBackground key={date.getTime()} date={date} column={column} />
        ))}
      </View>
      <GridRules />
      <View className="absolute inset-0 flex-row">
        {dates.map((date, column) => (
          <View key={date.getTime()} className="flex-1 overflow-hidden">
            <PrayerTimesColumn date={date} column={column} hasText={hasText} />
            <DayColumnLabels date={date} hasText={hasText} />
          </View>
        ))}
      </View>
    </>
  );
});
