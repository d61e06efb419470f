import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import { getScrollBarWidth } from './getScrollBarWidth';

export type GridRoom = { width: number; height: number; scrollBarWidth: number };

/** Measures the room for a grid before anything is painted; null only at the first render. */
export const useGridRoom = () => {
  const ref = useRef<View>(null);
  const [room, setRoom] = useState<GridRoom | null>(null);
  const onLayout = useCallback(() => {
    const { width = 0, height = 0 } = ref.current?.getBoundingClientRect() ?? {};
    setRoom((former) =>
      former?.width === width && former.height === height
        ? former
        : { width, height, scrollBarWidth: getScrollBarWidth() },
    );
  }, []);
  useLayoutEffect(onLayout, [onLayout]);
  return { room, measured: { ref, onLayout } };
};
