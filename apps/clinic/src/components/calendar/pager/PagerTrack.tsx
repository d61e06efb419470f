import { type ReactNode, useCallback, useDeferredValue, useEffect, useState } from 'react';
import { View } from 'react-native';
import { Moving } from '#/components/moving/Moving';
import type { Pager } from './usePager';

/** The page before the shown one, the shown one itself, or the one after it. */
export type PagePlace = -1 | 0 | 1;

type Props = {
  pager: Pager;
  className?: string;
  /** Renders a page, which must fill its parent. A page that is turned to stays mounted, and gets its new `place`. */
  children: (place: PagePlace) => ReactNode;
};

/** Pages side by side that follow a pager; several tracks may follow the same one. */
export function PagerTrack({ pager, className = 'flex-1', children }: Props) {
  const places: PagePlace[] = pager.isEnabled ? [-1, 0, 1] : [0];
  return (
    // Not `overflow: hidden` in a browser: that is a scroll container, which is measured at each frame of an animation.
    <View className={`overflow-hidden web:overflow-clip ${className}`}>
      {places.map((place) => (
        <PageInTrack key={pager.slot + place} pager={pager} place={place}>
          {children(place)}
        </PageInTrack>
      ))}
    </View>
  );
}

/** After this time a page that was turned away from is out of sight. */
const LEFT_MS = 350;

/**
 * Whether a page lies beside the shown one, and whether it is out of sight by now. `inert` and `pointerEvents`, which
 * keep it from pointers, keys and screen readers, make a browser restyle and repaint every element of the page. They
 * would hold up the animation, so they are set once the page has left.
 */
const useLeaving = (place: PagePlace) => {
  const isAway = useDeferredValue(place !== 0);
  const [hasLeft, setHasLeft] = useState(isAway);
  useEffect(() => {
    const timer = setTimeout(() => setHasLeft(isAway), isAway ? LEFT_MS : 0);
    return () => clearTimeout(timer);
  }, [isAway]);
  return { isAway, hasLeft };
};

type PageProps = Pick<Props, 'pager'> & { place: PagePlace; children: ReactNode };

const PageInTrack = ({ pager: { slot, position, step, direction }, place, children }: PageProps) => {
  const ownSlot = slot + place;
  const toRight = direction === 'rtl' ? step : -step;
  const motion = useCallback(
    (at: number) => {
      'worklet';
      return { x: (at - ownSlot) * toRight };
    },
    [ownSlot, toRight],
  );
  const { isAway, hasLeft } = useLeaving(place);
  return (
    <Moving by={position} motion={motion} className="absolute inset-0 web:will-change-transform">
      <View
        className="flex-1"
        {...(isAway && { 'aria-hidden': true, ...(hasLeft && { inert: true, pointerEvents: 'none' as const }) })}
      >
        {children}
      </View>
      {/* Catches presses on the page that is just leaving. */}
      {isAway && !hasLeft && <View className="absolute inset-0" />}
    </Moving>
  );
};
