import { useMemo, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';

/** How far the grid is scrolled down, without drawing anything anew. */
export const useGridScroll = () => {
  const ref = useRef<ScrollView>(null);
  const offset = useRef(0);
  return useMemo(
    () => ({
      getOffset: () => offset.current,
      scrollTo: (y: number, animated = false) => {
        // Whoever glides is told the way.
        if (!animated) offset.current = y;
        ref.current?.scrollTo({ y, animated });
      },
      scrolled: {
        ref,
        scrollEventThrottle: 1,
        onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
          offset.current = nativeEvent.contentOffset.y;
        },
      },
    }),
    [],
  );
};
export type GridScroll = ReturnType<typeof useGridScroll>;
