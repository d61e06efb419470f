import { useMemo } from 'react';
import { View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { createGestures } from './createGestures';
import type { GridInputProps } from './gridInput.types';

/** The part of the grid that hears fingers, pen and mouse. */
export function GridInput({ listener, scrollY, ...props }: GridInputProps) {
  const { gestures, press } = useMemo(() => createGestures(listener, scrollY), [listener, scrollY]);
  return (
    <GestureDetector gesture={gestures}>
      {/* A control that stands in the grid takes its presses before this is asked. */}
      <View {...props} collapsable={false} onStartShouldSetResponder={() => true} onResponderRelease={press} />
    </GestureDetector>
  );
}
