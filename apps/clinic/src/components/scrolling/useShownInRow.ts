import { useEffect, useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  type ScrollView,
} from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { hiddenSides, scrollToShow } from './edges';
import { turnByWheel } from './turnByWheel';

/** The position of an item in its row. */
export type RowPlace = { x: number; width: number };

/**
 * Scrolls a row sideways to one of its items, and returns on which sides the row goes on out of sight.
 *
 *     const { scrollProps, hidden } = useShownInRow(place);
 *     <ScrollView horizontal {...scrollProps}>
 */
export const useShownInRow = (shown: RowPlace | undefined) => {
  const ref = useRef<ScrollView>(null);
  useEffect(() => turnByWheel(ref.current), []);
  const isRtl = useLocale().direction === 'rtl';
  const [offset, setOffset] = useState<number | null>(null);
  const [content, setContent] = useState(0);
  const [visible, setVisible] = useState(0);
  const furthest = Math.max(0, content - visible);
  // Browsers count a right-to-left row backwards from its start; phones count from the left.
  const origin = Platform.OS === 'web' && isRtl ? furthest : 0;
  const left = offset === null ? (isRtl ? furthest : 0) : origin + offset;

  // Scrolls once for each item, so that the user can scroll away from it, and again when the row's size changes: what
  // is added before the item pushes it out of sight, also while the row is still scrolling.
  const done = useRef<{ shown: RowPlace; content: number; visible: number }>(undefined);
  useEffect(() => {
    if (!shown || !content || !visible) return;
    const last = done.current;
    if (last?.shown === shown && last.content === content && last.visible === visible) return;
    done.current = { shown, content, visible };
    const wanted = scrollToShow(shown, { left, content, visible });
    if (last || wanted !== left) ref.current?.scrollTo({ x: wanted - origin, animated: true });
  }, [shown, content, visible, left, origin]);

  return {
    hidden: hiddenSides({ left, content, visible }),
    scrollProps: {
      ref,
      scrollEventThrottle: 16,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => setOffset(nativeEvent.contentOffset.x),
      onContentSizeChange: setContent,
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => setVisible(nativeEvent.layout.width),
    },
  };
};
