import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { useCalendar$, useGrid$ } from '../calendarContext';
import { dayPercent } from '../cells';
import { CalendarAddButton } from './CalendarAddButton';

/** For the word beside the plus. */
const WIDE_ENOUGH = 72;

/** Shows in the empty cell under the mouse what a press there does. It fills the whole day, from midnight to midnight. */
export function HoverAddHint() {
  const cell = useValue(useCalendar$().hoveredCell);
  const { numRows, numColumns, cellWidth } = useValue(useGrid$());
  if (!cell) return null;
  return (
    <View
      pointerEvents="none"
      className="absolute justify-center px-px"
      style={{
        top: dayPercent(cell.row, numRows),
        height: dayPercent(1, numRows),
        start: `${(cell.column / numColumns) * 100}%`,
        width: `${100 / numColumns}%`,
      }}
    >
      <CalendarAddButton
        expanded={cellWidth >= WIDE_ENOUGH}
        label="إضافة"
        testID={`week-view-add-c${cell.column}-r${cell.row}`}
        className="min-h-full border border-outline-300 border-dashed bg-background-100"
      />
    </View>
  );
}
