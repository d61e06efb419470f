import { useEffect, useState } from 'react';

const ALL = 3;
const RESTS_AFTER_MS = 300;

/** How many pages are laid out: only the shown one during a pinch, and afterwards one more at a time. */
export const useLaidOutPages = (isZooming: boolean) => {
  const [count, setCount] = useState(ALL);
  if (isZooming && count > 1) setCount(1);
  useEffect(() => {
    if (isZooming || count === ALL) return;
    const timer = setTimeout(() => setCount(count + 1), RESTS_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isZooming, count]);
  return count;
};
