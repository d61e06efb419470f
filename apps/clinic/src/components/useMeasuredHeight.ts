import { useLayoutEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, View } from 'react-native';

/** The height of a box, known before anything is painted; undefined at the first drawing only. */
export const useMeasuredHeight = () => {
  const ref = useRef<View>(null);
  const [height, setHeight] = useState<number>();
  useLayoutEffect(() => setHeight(ref.current?.getBoundingClientRect().height), []);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height);
  return { height, measured: { ref, onLayout } };
};
