import { startTransition, useEffect, useState } from 'react';

const AT_ONCE = 12;
const AT_A_TIME = 24;

/**
 * How many rows of a list to render: a screenful at once, the others in small batches, so that neither the first rows
 * nor a press waits for them. For lists of some hundred rows; longer ones are a `LongList`, which is virtualised.
 */
export const useDrawnCount = (rowCount: number, atOnce = AT_ONCE) => {
  const [drawnCount, setDrawnCount] = useState(atOnce);
  const isGrowing = drawnCount < rowCount;
  useEffect(() => {
    if (isGrowing) startTransition(() => setDrawnCount(drawnCount + AT_A_TIME));
  }, [isGrowing, drawnCount]);
  return Math.min(drawnCount, rowCount);
};
