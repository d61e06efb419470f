import { useLayoutEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, View } from 'react-native';

/**
 * The width or height of a box, known before anything is painted; undefined only in the first render.
 *
 *     const { height, measured } = useMeasured('height');
 *     <View {...measured}>
 */
export const useMeasured = <Side extends 'width' | 'height'>(side: Side) => {
  const ref = useRef<View>(null);
  const [length, setLength] = useState<number>();
  useLayoutEffect(() => setLength(ref.current?.getBoundingClientRect()[side]), [side]);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => setLength(nativeEvent.layout[side]);
  return { [side]: length, measured: { ref, onLayout } } as Record<Side, number | undefined> & {
    measured: { ref: typeof ref; onLayout: typeof onLayout };
  };
};
