import { type ReactNode, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Moving } from '../moving/Moving';
import { GLIDE_MS } from '../moving/motion';
import { type MovingNumber, useMovingNumber } from '../moving/movingNumber';
import { pageAfterSwipe } from './collapse';

export type TabPagesProps = {
  keys: readonly string[];
  index: number;
  /** Called when another page was swiped in. */
  onTurn: (index: number) => void;
  isLocked: boolean;
  /** The position of the line under the tabs, which follows the swipe. */
  position?: MovingNumber;
  /** Calls `onTurn` as soon as the next page is certain, not at the end of the animation, for quick browsing. */
  isQuick?: boolean;
  /** Whether a page is rendered while it is out of sight. */
  isPrepared?: (index: number) => boolean;
  /** Renders all pages, as high as the highest, for use within a longer screen. By default, they fill their parent. */
  isFitted?: boolean;
  children: (index: number) => ReactNode;
};

/** After this distance, the finger's direction decides between swiping and scrolling. */
const SIDEWAYS = 12;

/**
 * The pages of the tabs, side by side. Unless `isPrepared` or `isFitted` asks for more, only the current one and the
 * one that is being swiped in are rendered.
 */
export function TabPages({
  keys,
  index,
  onTurn,
  isLocked,
  position,
  isQuick,
  isPrepared,
  isFitted = false,
  children,
}: TabPagesProps) {
  const forwards = useLocale().direction === 'rtl' ? 1 : -1;
  const [width, setWidth] = useState(0);
  const [arriving, setArriving] = useState<number>();
  const shown = useMovingNumber(index);
  const swipedTo = useRef<number>(undefined);

  useLayoutEffect(() => {
    if (swipedTo.current !== index) shown.set(index);
    swipedTo.current = undefined;
    setArriving(undefined);
  }, [index, shown]);

  const settle = useCallback(
    (target: number) => {
      if (target === index) return setArriving(undefined);
      swipedTo.current = target;
      onTurn(target);
    },
    [index, onTurn],
  );

  const swipe = Gesture.Pan()
    .enabled(!isLocked && width > 0)
    .maxPointers(1)
    .activeOffsetX([-SIDEWAYS, SIDEWAYS])
    .failOffsetY([-SIDEWAYS, SIDEWAYS])
    .onUpdate(({ translationX }) => {
      const turned = Math.min(1, Math.max(-1, (forwards * translationX) / width));
      const reached = Math.min(Math.max(0, index + turned), keys.length - 1);
      const next = index + Math.sign(turned);
      if (Math.sign(shown.get() - index) !== Math.sign(turned)) scheduleOnRN(setArriving, next);
      shown.set(reached);
      position?.set(reached);
    })
    .onEnd(({ velocityX }) => {
      const target = pageAfterSwipe(index, shown.get(), (forwards * velocityX) / width, keys.length);
      position?.set(withTiming(target, { duration: GLIDE_MS }));
      shown.set(
        withTiming(target, { duration: GLIDE_MS }, (isFinished) => {
          if (isFinished && !isQuick) scheduleOnRN(settle, target);
        }),
      );
      if (isQuick) scheduleOnRN(settle, target);
    });

  return (
    <GestureDetector gesture={swipe}>
      <View
        className={isFitted ? 'flex-row overflow-hidden' : 'flex-1 overflow-hidden'}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      >
        {keys.map(
          (key, place) =>
            (isFitted || place === index || place === arriving || isPrepared?.(place)) && (
              <Moving
                key={key}
                by={shown}
                motion={(at) => {
                  'worklet';
                  // Fitted pages are laid out side by side, so that only the swipe moves them.
                  return { x: forwards * (isFitted ? at : at - place) * width };
                }}
                aria-hidden={isFitted && place !== index}
                className={isFitted ? 'w-full shrink-0' : 'absolute inset-0'}
              >
                {children(place)}
              </Moving>
            ),
        )}
      </View>
    </GestureDetector>
  );
}
