/*
 * Passes the scroll offset of a native list on to the shared header offset while its tab is shown.
 * The animated reaction follows continuous scrolling, whereas the effect and `onReady` glide the
 * header to its place after a tab switch or a late list. The returned props must reach the list,
 * because `refScrollView` fills the ref that everything here reads.
 */
import type { LegendListProps } from '@legendapp/list/react-native';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import type { ScrollView, View } from 'react-native';
import { useAnimatedReaction, useAnimatedRef, useScrollOffset } from 'react-native-reanimated';
import { glideTo } from '../moving/movingNumber';
import { LISTLESS_AFTER_MS, restingOffset } from './collapse';
import type { CollapsingHeader, ListDrive } from './headerCollapse';

type ScrollEvent = Parameters<NonNullable<LegendListProps['onScrollEndDrag']>>[0];

/** Below this speed, a released list has no momentum. */
const NOTICEABLE_SPEED = 0.1;

/** Lets the current tab's list move the header. Only browsers need the page, from which they scroll the list. */
export const useListDrive = (
  isShown: boolean,
  { headerOffset, collapsibleHeight }: CollapsingHeader,
  _page: RefObject<View | null>,
): ListDrive => {
  const list = useAnimatedRef<ScrollView>();
  const offset = useScrollOffset(list);
  const isReady = useRef(false);
  // Lets `onReady` read the current value without making the memoized props depend on `isShown`.
  const latest = useRef(isShown);
  latest.current = isShown;

  useAnimatedReaction(
    () => offset.get(),
    (current, previous) => {
      // The first run has no previous offset and sets nothing, so only real movement places the
      // header directly.
      if (isShown && previous !== null && current !== previous) headerOffset.set(current);
    },
    [isShown],
  );
  useEffect(() => {
    if (!isShown) return;
    if (isReady.current) glideTo(headerOffset, offset.get());
    const timer = setTimeout(() => {
      if (!list.current) glideTo(headerOffset, 0);
    }, LISTLESS_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isShown, list, headerOffset, offset]);

  return useMemo(() => {
    const rest = ({ nativeEvent }: ScrollEvent) => {
      const { y } = nativeEvent.contentOffset;
      // With details of 120, a release at 80 scrolls on to 120, one at 40 returns to 0, and one at
      // 500 stays.
      const resting = restingOffset(y, collapsibleHeight.get());
      if (resting !== y) list.current?.scrollTo({ y: resting, animated: true });
    };
    return {
      refScrollView: list,
      onReady: () => {
        isReady.current = true;
        if (latest.current) glideTo(headerOffset, offset.get());
      },
      onMomentumScrollEnd: rest,
      onScrollEndDrag: (event) => {
        // A faster release is left to `onMomentumScrollEnd`; a missing velocity counts as 0 and
        // settles at once.
        if (Math.abs(event.nativeEvent.velocity?.y ?? 0) < NOTICEABLE_SPEED) rest(event);
      },
    };
  }, [list, offset, headerOffset, collapsibleHeight]);
};
