import { useLayoutEffect, useRef, useState } from 'react';
import { type MovingNumber, settleAt, useMovingNumber } from '#/components/moving/movingNumber';
import type { WeekViewProps } from '../weekView.types';
import { positionUnderFinger, releasedAt } from './swiping';

type Options = Pick<WeekViewProps, 'direction' | 'page' | 'neighbours' | 'onPageChange'> & {
  /** The width of a page; 0 until it is measured. */
  step: number;
};

export type Pager = Pick<Options, 'direction' | 'step'> & {
  /** False where there is only one page, which can't be swiped. */
  isEnabled: boolean;
  /** The number of the shown page: turning to the next page adds 1, turning back subtracts 1. */
  slot: number;
  /** The animated position of the pages; equals `slot` when they are at rest. */
  position: MovingNumber;
  /** Moves the pages with a finger; `distance` is how far the finger is to the right of where it came down. */
  swipe: (distance: number) => void;
  /** The finger was lifted; `velocity` is in points a second to the right. */
  release: (velocity: number) => void;
};

/**
 * Turns pages, after a swipe or because the caller shows another one: a neighbour of the former page glides in, any
 * other page is there at once. After a swipe no further page is requested until the caller has shown that one.
 *
 *     const pager = usePager({ direction, step: gridWidth, page, neighbours, onPageChange });
 *     <PagerTrack pager={pager}>{(place) => <Page … />}</PagerTrack>
 */
export const usePager = ({ direction, step, page, neighbours, onPageChange }: Options): Pager => {
  const isEnabled = neighbours !== undefined && step > 0;
  const start = page.axis.rangeStart.getTime();
  const [shown, setShown] = useState({ slot: 0, start, wasBeside: false });
  const { slot, wasBeside } = shown;
  const position = useMovingNumber(0);
  /** The slot at which the pages are, or to which they glide. */
  const heading = useRef(0);
  const swiped = useRef<{ from: number; to: number }>(undefined);

  if (start !== shown.start) {
    const pagesBeside = [neighbours?.previous, neighbours?.next];
    setShown({
      slot: slot + (start > shown.start ? 1 : -1),
      start,
      wasBeside: pagesBeside.some((beside) => beside?.axis.rangeStart.getTime() === shown.start),
    });
  }

  useLayoutEffect(() => {
    if (heading.current === slot) return;
    heading.current = slot;
    if (wasBeside) settleAt(position, slot);
    else position.set(slot);
  }, [slot, wasBeside, position]);

  const swipe = (distance: number) => {
    const from = swiped.current?.from ?? position.get();
    const to = positionUnderFinger({ slot, step, direction }, from, distance);
    swiped.current = { from, to };
    position.set(to);
  };
  const release = (velocity: number) => {
    if (!swiped.current) return;
    const { target, speed } = releasedAt({ slot, step, direction }, swiped.current.to, velocity);
    swiped.current = undefined;
    const isAnswered = heading.current === slot;
    if (isAnswered) heading.current = target;
    settleAt(position, heading.current, speed);
    if (isAnswered && target !== slot) onPageChange?.(target > slot ? 1 : -1);
  };
  return { direction, step, isEnabled, slot, position, swipe, release };
};
