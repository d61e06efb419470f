import { useValue } from '@legendapp/state/react';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { useState } from 'react';
import { View } from 'react-native';
import { useCalendar$, useGrid$ } from '#/components/calendar/calendarContext';
import { dayPercent } from '#/components/calendar/cells';
import { useIsTouch } from '#/components/viewport';
import { HalfButton } from './HalfButton';
import { MouseFollower } from './MouseFollower';

export type OffDayMarker = {
  key: string;
  /** The button stands where this column begins; `numColumns` is the end of the grid. */
  atColumn: number;
  /** "expand" shows hidden days, "fold" hides shown ones. */
  direction: 'expand' | 'fold';
  label: string;
  testID: string;
  /** The columns whose edges are highlighted on hover, where days would appear or disappear. */
  highlightColumns: readonly number[];
  /** The side of the line on which the button stands. */
  half: 'start' | 'end';
};

type Props = { markers: readonly OffDayMarker[]; onActivate: (direction: OffDayMarker['direction']) => void };

/** Buttons between the days that follow the mouse, and show or hide the days on which nobody works. */
export function OffDayAffordanceOverlay({ markers, onActivate }: Props) {
  const numColumns = useValue(useGrid$().numColumns);
  const isRtl = useValue(useCalendar$().direction) === 'rtl';
  const [hoveredKey, setHoveredKey] = useState<string | null>(null);
  const hovered = markers.find(({ key }) => key === hoveredKey);
  const isTouch = useIsTouch();
  if (isTouch || numColumns <= 1 || markers.length === 0) return null;
  return (
    <>
      {hovered?.highlightColumns.map((column) => (
        <View
          key={column}
          pointerEvents="none"
          testID={`calendar-off-day-highlight-${column}`}
          className="absolute top-0 bottom-0 -ms-0.5 w-[3px] bg-primary-600"
          style={{ start: dayPercent(column, numColumns) }}
        />
      ))}
      <MouseFollower along="y" isStill={hovered !== undefined}>
        {markers.map(({ key, atColumn, direction, label, testID, half }) => {
          // At the edges of the grid, the outer half would be cut off.
          const isAfter = atColumn === 0 || (half === 'end' && atColumn < numColumns);
          return (
            <View key={key} className="absolute w-0" style={{ start: dayPercent(atColumn, numColumns) }}>
              <HalfButton
                label={label}
                testID={testID}
                icon={isAfter === isRtl ? ChevronLeft : ChevronRight}
                className={`h-5 w-2.5 ${isAfter ? 'start-0 rounded-e-full' : 'end-0 rounded-s-full'}`}
                onPress={() => {
                  setHoveredKey(null);
                  onActivate(direction);
                }}
                onHoverIn={() => setHoveredKey(key)}
                onHoverOut={() => setHoveredKey((current) => (current === key ? null : current))}
              />
            </View>
          );
        })}
      </MouseFollower>
    </>
  );
}
