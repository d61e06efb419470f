import { startTransition, useEffect, useState } from 'react';
import { quietMoment } from '../../lazyPart';

/** A page that is turned to has come to rest by then. */
const TURNED_MS = 500;

/**
 * How many days of a page to draw: all of the one that is shown first, and those of the pages beside it one by one while
 * nothing else is going on, so that neither the first page nor a press waits for them. What is still missing when such a
 * page is turned to comes at once, but one by one too: else the page would stand still on its way.
 */
export const useDrawnDays = (dayCount: number, isShown: boolean) => {
  const [drawnDays, setDrawnDays] = useState(isShown ? dayCount : 0);
  const isGrowing = drawnDays < dayCount;
  useEffect(() => {
    if (!isGrowing) return;
    let isOver = false;
    const draw = () => !isOver && startTransition(() => setDrawnDays(drawnDays + 1));
    const timer = isShown
      ? setTimeout(draw)
      : setTimeout(() => quietMoment().then(draw), drawnDays === 0 ? TURNED_MS : 0);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [isGrowing, isShown, drawnDays]);
  return drawnDays;
};
