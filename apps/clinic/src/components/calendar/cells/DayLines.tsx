import { memo } from 'react';
import { View } from 'react-native';
import { useDayAxis } from '../calendarContext';

/** The lines between the days. */
export const DayLines = memo(() => (
  <View aria-hidden pointerEvents="none" className="absolute inset-0 flex-row">
    {useDayAxis().dates.map((date) => (
      <View key={date.getTime()} className="flex-1 border-outline-300 border-e" />
    ))}
  </View>
));
