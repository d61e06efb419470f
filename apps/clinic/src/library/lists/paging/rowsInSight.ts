import { useEffect, useRef } from 'react';

/** How many components show each row. */
const shown = new Map<string, number>();
const followers = new Set<(id: string) => void>();

export const isInSight = (id: string) => shown.has(id);

/**
 * Called by the component of a row. After a change, a list reads only the rows in sight again, and the others when they
 * are scrolled into view.
 */
export const useInSight = (id: string) =>
  useEffect(() => {
    shown.set(id, (shown.get(id) ?? 0) + 1);
    for (const follow of followers) follow(id);
    return () => {
      const left = (shown.get(id) ?? 0) - 1;
      if (left > 0) shown.set(id, left);
      else shown.delete(id);
    };
  }, [id]);

/** Calls back for each row that is scrolled into view. */
export const useComingRows = (onComing: (id: string) => void) => {
  const latest = useRef(onComing);
  latest.current = onComing;
  useEffect(() => {
    const follow = (id: string) => latest.current(id);
    followers.add(follow);
    return () => void followers.delete(follow);
  }, []);
};
