import { useMemo } from 'react';
import { View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { createGestures, GridGesturesContext } from './createGestures';
import type { GridInputProps } from './gridInput.types';

/** The part of the grid that hears fingers, pen and mouse. */
export function GridInput({ listener, scrollY, ...props }: GridInputProps) {
  const hand = useMemo(() => createGestures(listener, scrollY), [listener, scrollY]);
  return (
    <GridGesturesContext.Provider value={hand}>
      <GestureDetector gesture={hand.gestures}>
        {/* A control that stands in the grid takes its presses before this is asked. */}
        <View {...props} collapsable={false} onStartShouldSetResponder={() => true} onResponderRelease={hand.press} />
      </GestureDetector>
    </GridGesturesContext.Provider>
  );
}
