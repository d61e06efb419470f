import { useValue } from '@legendapp/state/react';
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { useCalendar$, useGrid$ } from '#/components/calendar/calendarContext';

/** The length of the child, in points. */
const LENGTH = 20;

type Props = {
  along: 'x' | 'y';
  /** Stops following, so that the mouse can press the child. */
  isStill: boolean;
  children: ReactNode;
};

/** Follows the mouse in one direction, within the shown hours, and stays where the mouse left. */
export function MouseFollower({ along, isStill, children }: Props) {
  const { pointer } = useCalendar$();
  const { numColumns, cellWidth, cellHeight, firstVisibleRow, lastVisibleRow } = useValue(useGrid$());
  const [mouse, setMouse] = useState(0);
  useEffect(
    () => (isStill ? undefined : pointer.onChange(({ value }) => value && setMouse(value[along]))),
    [pointer, along, isStill],
  );
  const [first, end] =
    along === 'x' ? [0, numColumns * cellWidth] : [firstVisibleRow * cellHeight, lastVisibleRow * cellHeight];
  const place = Math.max(first, Math.min(mouse - LENGTH / 2, end - LENGTH));
  return along === 'x' ? (
    <View className="absolute top-0 bottom-0" style={{ start: place }}>
      {children}
    </View>
  ) : (
    <View className="absolute start-0 end-0" style={{ top: place }}>
      {children}
    </View>
  );
}
