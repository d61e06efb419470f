type Count = { tries: number; until: number };

/** A rate limit: at most `most` tries for each key within `windowMs` from the first one. */
export const makeTryLimit = (most: number, windowMs: number) => {
  const counts = new Map<string, Count>();

  // The oldest stand first: whoever fills this with made-up keys must not make each further try slow.
  const forgetOld = (now: number) => {
    for (const [key, { until }] of counts) {
      if (until > now) return;
      counts.delete(key);
    }
  };

  return {
    /** Counts a try, or as many as it weighs, or gives the seconds to wait when there are none left. */
    take: (key: string, weight = 1): number => {
      const now = Date.now();
      forgetOld(now);
      const known = counts.get(key);
      const count = known && known.until > now ? known : { tries: 0, until: now + windowMs };
      if (count.tries >= most) return Math.ceil((count.until - now) / 1000);
      counts.set(key, { ...count, tries: count.tries + weight });
      return 0;
    },
    /** Takes back a try that turned out to be no guess. */
    giveBack: (key: string): void => {
      const count = counts.get(key);
      if (count) counts.set(key, { ...count, tries: count.tries - 1 });
    },
  };
};
