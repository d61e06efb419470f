import { useEffect, useMemo } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';
import { useAnimatedReaction, useAnimatedRef, useScrollOffset } from 'react-native-reanimated';
import { glideTo } from '../moving/movingNumber';
import { restingOffset } from './collapse';
import type { CollapsingHeader } from './headerCollapse';

export type ListDrive = Pick<ScrollViewProps, 'onScrollEndDrag' | 'onMomentumScrollEnd'> & {
  refScrollView: (list: ScrollView | null) => void;
};
type ScrollEvent = Parameters<NonNullable<ScrollViewProps['onScrollEndDrag']>>[0];

/** Slower than this, a list that is let go stays where it is. */
const NOTICEABLE_SPEED = 0.1;

/** Lets the list of the shown tab move the header. */
export const useListDrive = (isShown: boolean, { headerOffset, collapsibleHeight }: CollapsingHeader): ListDrive => {
  const list = useAnimatedRef<ScrollView>();
  const offset = useScrollOffset(list);
  useAnimatedReaction(
    () => offset.get(),
    (current, previous) => {
      if (isShown && previous !== null && current !== previous) headerOffset.set(current);
    },
    [isShown],
  );
  useEffect(() => {
    if (isShown) glideTo(headerOffset, offset.get());
  }, [isShown, headerOffset, offset]);

  return useMemo(() => {
    const rest = ({ nativeEvent }: ScrollEvent) => {
      const { y } = nativeEvent.contentOffset;
      const resting = restingOffset(y, collapsibleHeight.get());
      if (resting !== y) list.current?.scrollTo({ y: resting, animated: true });
    };
    return {
      refScrollView: list,
      onMomentumScrollEnd: rest,
      onScrollEndDrag: (event) => {
        if (Math.abs(event.nativeEvent.velocity?.y ?? 0) < NOTICEABLE_SPEED) rest(event);
      },
    };
  }, [list, collapsibleHeight]);
};
