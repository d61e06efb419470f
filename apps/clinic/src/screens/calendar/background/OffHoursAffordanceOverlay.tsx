/*
 * Draws one half-round button for each marker: at the top edge of the first shown row or the
 * bottom edge of the last one, inside a follower that moves them along the x axis. A single hover
 * flag serves both buttons and goes to the follower as `isStill`. A press clears that flag and
 * then calls `onActivate`, which isn't told which edge was pressed.
 */
import { useValue } from '@legendapp/state/react';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { useState } from 'react';
import { useGrid$ } from '#/components/calendar/calendarContext';
import { dayPercent } from '#/components/calendar/cells';
import { useIsTouch } from '#/components/viewport';
import { HalfButton } from './HalfButton';
import { MouseFollower } from './MouseFollower';

export type OffHoursMarker = { edge: 'top' | 'bottom'; label: string; testID: string };

type Props = { markers: readonly OffHoursMarker[]; onActivate: () => void };

/** Buttons at the first and the last shown hour that follow the mouse, and show the whole day. */
export function OffHoursAffordanceOverlay({ markers, onActivate }: Props) {
  const { numRows, firstVisibleRow, lastVisibleRow } = useValue(useGrid$());
  // One flag is enough for both edges, since nothing is highlighted per button.
  const [isHovered, setIsHovered] = useState(false);
  const isTouch = useIsTouch();
  // This stands below the hooks, because React needs them to run in the same order on each render.
  if (isTouch || markers.length === 0) return null;
  return (
    <MouseFollower along="x" isStill={isHovered}>
      {markers.map(({ edge, label, testID }) => {
        const isTop = edge === 'top';
        return (
          <HalfButton
            key={edge}
            label={label}
            testID={testID}
            icon={isTop ? ChevronUp : ChevronDown}
            placement={isTop ? 'bottom' : 'top'}
            className={`h-2.5 w-5 ${isTop ? 'rounded-b-full' : 'rounded-t-full'}`}
            style={
              isTop
                ? { top: dayPercent(firstVisibleRow, numRows) }
                : { bottom: dayPercent(numRows - lastVisibleRow, numRows) }
            }
            onPress={() => {
              // Cleared at the press, since a button that disappears with it may report no end of
              // the hover, and the follower would stay still.
              setIsHovered(false);
              onActivate();
            }}
            onHoverIn={() => setIsHovered(true)}
            onHoverOut={() => setIsHovered(false)}
          />
        );
      })}
    </MouseFollower>
  );
}
