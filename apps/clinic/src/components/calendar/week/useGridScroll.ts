import { useMemo, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';

/** The grid's scroll offset, kept in a ref so that scrolling renders nothing. */
export const useGridScroll = () => {
  const ref = useRef<ScrollView>(null);
  const offset = useRef(0);
  return useMemo(
    () => ({
      getOffset: () => offset.current,
      scrollTo: (y: number, animated = false) => {
        // An animated scroll reports its offsets through `onScroll`.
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
