import { useMemo } from 'react';
import { View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { createGestures, GridGesturesContext } from './createGestures';
import type { GridInputProps } from './gridInput.types';

/** The area of the grid that listens to fingers, pen and mouse. */
export function GridInput({ listener, scrollY, ...props }: GridInputProps) {
  const hand = useMemo(() => createGestures(listener, scrollY), [listener, scrollY]);
  return (
    <GridGesturesContext.Provider value={hand}>
      <GestureDetector gesture={hand.gestures}>
        {/* A control in the grid becomes the responder before this view does, and keeps its presses. */}
        <View {...props} collapsable={false} onStartShouldSetResponder={() => true} onResponderRelease={hand.press} />
      </GestureDetector>
    </GridGesturesContext.Provider>
  );
}
