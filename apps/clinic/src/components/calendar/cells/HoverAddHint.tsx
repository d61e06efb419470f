import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { useCalendar$, useFixedLanes, useGrid$ } from '../calendarContext';
import { dayPercent } from '../cells';
import type { FixedLanes } from '../pageLayout';
import { CalendarAddButton } from './CalendarAddButton';

/** From this width on, the hint has room for its label. */
const WIDE_ENOUGH = 72;

type Day = { lanes: FixedLanes | undefined; cellWidth: number; gutter: number };

/**
 * The hint's place, in points from the day's start: the whole day, a fixed lane, or the strip that lanes leave free.
 */
const placeInDay = (lane: string | undefined, { lanes, cellWidth, gutter }: Day) => {
  if (!lanes) return { start: 0, width: cellWidth };
  if (lane === undefined) return { start: cellWidth - gutter, width: gutter };
  const width = (cellWidth - gutter) / lanes.keys.length;
  return { start: lanes.keys.indexOf(lane) * width, width };
};

/** Hints in the empty cell under the mouse that a press adds something. Its parent must span the whole day. */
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
