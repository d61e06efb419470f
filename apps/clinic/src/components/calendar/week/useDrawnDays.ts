import { startTransition, useEffect, useState } from 'react';
import { quietMoment } from '../../lazyPart';

/** A page that is turned to has come to rest by then. */
const TURNED_MS = 500;

/**
 * How many days of a page to draw: all of the shown one, and those of the pages beside it one by one while nothing else
 * is going on, so that neither the first page nor a press waits for them.
 */
export const useDrawnDays = (dayCount: number, isShown: boolean) => {
  const [drawnDays, setDrawnDays] = useState(0);
  if (isShown && drawnDays < dayCount) setDrawnDays(dayCount);
  const isGrowing = !isShown && drawnDays < dayCount;
  useEffect(() => {
    if (!isGrowing) return;
    let isOver = false;
    const draw = () => quietMoment().then(() => !isOver && startTransition(() => setDrawnDays(drawnDays + 1)));
    const timer = setTimeout(draw, drawnDays === 0 ? TURNED_MS : 0);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [isGrowing, drawnDays]);
  return drawnDays;
};
