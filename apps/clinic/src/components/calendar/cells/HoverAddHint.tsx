import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { useCalendar$, useFixedLanes, useGrid$ } from '../calendarContext';
import { dayPercent } from '../cells';
import type { FixedLanes } from '../pageLayout';
import { CalendarAddButton } from './CalendarAddButton';

/** For the word beside the plus. */
const WIDE_ENOUGH = 72;

type Day = { lanes: FixedLanes | undefined; cellWidth: number; gutter: number };

/** In points from the start edge of the day: all of it, a fixed lane, or what those leave free. */
const placeInDay = (lane: string | undefined, { lanes, cellWidth, gutter }: Day) => {
  if (!lanes) return { start: 0, width: cellWidth };
  if (lane === undefined) return { start: cellWidth - gutter, width: gutter };
  const width = (cellWidth - gutter) / lanes.keys.length;
  return { start: lanes.keys.indexOf(lane) * width, width };
};

/** Shows in the empty cell under the mouse what a press there does. It fills the whole day, from midnight to midnight. */
export function HoverAddHint({ gutter }: { gutter: number }) {
  const cell = useValue(useCalendar$().hoveredCell);
  const { numRows, cellWidth } = useValue(useGrid$());
  const lanes = useFixedLanes();
  if (!cell) return null;
  const { start, width } = placeInDay(cell.lane, { lanes, cellWidth, gutter });
  return (
    <View
      pointerEvents="none"
      className="absolute justify-center px-px"
      style={{
        top: dayPercent(cell.row, numRows),
        height: dayPercent(1, numRows),
        start: cell.column * cellWidth + start,
        width,
      }}
    >
      <CalendarAddButton
        expanded={width >= WIDE_ENOUGH}
        label="إضافة"
        testID={`week-view-add-c${cell.column}-r${cell.row}`}
        className="min-h-full border border-outline-300 border-dashed bg-background-100"
      />
    </View>
  );
}
