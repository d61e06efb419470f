type Limit = {
  take(key: string): number;
  giveBack(key: string): void;
};

/** Limits that all hold for one try, each with its own key. */
export type Counts = readonly (readonly [limit: Limit, key: string])[];

export const giveBackEach = (counts: Counts): void => {
  for (const [limit, key] of counts) limit.giveBack(key);
};

/** Counts a try with each limit; or with none, and gives the seconds to wait, when one of them has none left. */
export const takeEach = (counts: Counts): number => {
  for (const [index, [limit, key]] of counts.entries()) {
    const wait = limit.take(key);
    if (!wait) continue;
    giveBackEach(counts.slice(0, index));
    return wait;
  }
  return 0;
};
