import { memo, type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { Moving } from '#/components/moving/Moving';
import { TURNED_MS } from './swiping';
import type { Pager } from './usePager';

/** The page before the shown one, the shown one itself, or the one after it. */
export type PagePlace = -1 | 0 | 1;
/** The place of a page that has just left the track. */
type PlaceBeyond = -2 | 2;

type Props = {
  pager: Pager;
  className?: string;
  /**
   * Whether the pages contain stops for Tab; those beside the shown one are `inert` then. Don't set it for hundreds of
   * elements: a browser would restyle and repaint them all, just when the animation begins.
   */
  hasTabStops?: boolean;
  /** Renders a page, which must fill its parent. A page that is turned to stays mounted, and gets its new `place`. */
  children: (place: PagePlace) => ReactNode;
};

const isBeyond = (place: PagePlace | PlaceBeyond): place is PlaceBeyond => Math.abs(place) === 2;

/**
 * The places of the mounted pages. The one that leaves the track when another is turned to stays until the animation
 * has ended: to remove its hundreds of elements takes longer than a frame.
 */
const usePlaces = ({ slot, isEnabled }: Pager) => {
  const [restsAt, setRestsAt] = useState(slot);
  useEffect(() => {
    const timer = setTimeout(() => setRestsAt(slot), TURNED_MS);
    return () => clearTimeout(timer);
  }, [slot]);
  if (!isEnabled) return [0] as const;
  if (restsAt === slot) return [-1, 0, 1] as const;
  // In the order of time, so that no element has to be moved.
  return restsAt < slot ? ([-2, -1, 0, 1] as const) : ([-1, 0, 1, 2] as const);
};

/** Pages side by side that follow a pager; several tracks may follow the same one. */
export function PagerTrack({ pager, className = 'flex-1', hasTabStops, children }: Props) {
  return (
    // Not `overflow: hidden` in a browser: that is a scroll container, which is measured at each frame of an animation.
    <View className={`overflow-hidden web:overflow-clip ${className}`}>
      {usePlaces(pager).map((place) => (
        <MountedPage key={pager.slot + place} {...{ pager, place, hasTabStops }}>
          {isBeyond(place) ? null : children(place)}
        </MountedPage>
      ))}
    </View>
  );
}

/** Takes the focus from what lies on a page that has left: a key would still press it there. */
const useFocusLeaves = (isBeside: boolean) => {
  const page = useRef<View>(null);
  useEffect(() => {
    const element = page.current as Partial<HTMLElement> | null;
    const { activeElement } = globalThis.document ?? {};
    if (isBeside && activeElement && element?.contains?.(activeElement)) (activeElement as HTMLElement).blur();
  }, [isBeside]);
  return page;
};

type PageProps = Pick<Props, 'pager' | 'hasTabStops'> & { place: PagePlace | PlaceBeyond; children: ReactNode };

const PageInTrack = ({ pager, place, hasTabStops, children }: PageProps) => {
  const { slot, position, step, direction } = pager;
  const ownSlot = slot + place;
  const toRight = direction === 'rtl' ? step : -step;
  const motion = useCallback(
    (at: number) => {
      'worklet';
      return { x: (at - ownSlot) * toRight };
    },
    [ownSlot, toRight],
  );
  const isBeside = place !== 0;
  const page = useFocusLeaves(isBeside);
  return (
    <Moving by={position} motion={motion} className="absolute inset-0 web:will-change-transform">
      <View ref={page} className="flex-1" aria-hidden={isBeside} {...(hasTabStops && { inert: isBeside })}>
        {children}
      </View>
      {/* Catches presses. It stays mounted: a finger may be on it when its page becomes the shown one. */}
      <View collapsable={false} pointerEvents={isBeside ? 'auto' : 'none'} className="absolute inset-0" />
    </Moving>
  );
};

/** Keeps what it shows when its page has left the track. */
const MountedPage = memo(PageInTrack, (_, { place }) => isBeyond(place));
