import { useValue } from '@legendapp/state/react';
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { useCalendar$, useGrid$ } from '#/components/calendar/calendarContext';

/** Of what stands in it. */
const LENGTH = 20;

type Props = {
  along: 'x' | 'y';
  /** A button that ran away from the mouse could not be pressed. */
  isStill: boolean;
  children: ReactNode;
};

/** Goes with the mouse over the hours that are shown, in one direction, and stays where the mouse was last. */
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
