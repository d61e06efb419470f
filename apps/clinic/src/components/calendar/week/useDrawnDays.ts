import { startTransition, useEffect, useState } from 'react';
import { whenIdle } from '#/components/lazyPart';
import { TURNED_MS } from '../pager/swiping';

/** Renders this part of a day at a time: a whole crowded day would hold up a frame. */
const PART = 0.5;

/**
 * Renders a page's days incrementally: those of the shown page at once, and those of the neighbouring pages part by
 * part when idle, so that neither the first page nor a press waits for them. If such a page is turned to before it is
 * complete, the rest follows at once, but still in parts, to keep the animation smooth.
 */
export const useDrawnDays = (dayCount: number, isShown: boolean) => {
  const [drawnDays, setDrawnDays] = useState(isShown ? dayCount : 0);
  const isGrowing = drawnDays < dayCount;
  useEffect(() => {
    if (!isGrowing) return;
    let isOver = false;
    const draw = () => !isOver && startTransition(() => setDrawnDays(drawnDays + PART));
    const timer = isShown ? setTimeout(draw) : setTimeout(() => whenIdle().then(draw), drawnDays === 0 ? TURNED_MS : 0);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [isGrowing, isShown, drawnDays]);
  return drawnDays;
};
