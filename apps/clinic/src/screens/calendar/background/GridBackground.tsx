import { useValue } from '@legendapp/state/react';
import { memo } from 'react';
import { View } from 'react-native';
import { useDayAxis, useGrid$ } from '../../../components/calendar/calendarContext';
import { GridRules } from '../../../components/calendar/cells/GridRules';
import { showsBoundaryText } from '../../../components/calendar/cells/gridLook';
import { PrayerTimesColumn } from '../prayerTimes/PrayerTimesColumn';
import { DayColumnBackground } from './DayColumnBackground';
import { DayColumnLabels } from './DayColumnLabels';

/** In narrower columns the texts would be cut off, and their ends show between the blocks; in points. */
const PRAYER_WIDTH = 90;
const BOUNDARY_WIDTH = 110;

/** What lies behind the blocks of a page: when people work and pray, and the lines of the hours. */
export const GridBackground = memo(() => {
  const { dates } = useDayAxis();
  const grid$ = useGrid$();
  const roomForText = useValue(() => {
    const { cellHeight, numRows, cellWidth } = grid$.get();
    return showsBoundaryText((cellHeight * numRows) / 24) ? cellWidth : 0;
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
            <PrayerTimesColumn date={date} column={column} hasText={roomForText >= PRAYER_WIDTH} />
            <DayColumnLabels date={date} hasText={roomForText >= BOUNDARY_WIDTH} />
          </View>
        ))}
      </View>
    </>
  );
});
