/** The same numbers for the same seed: made-up clinics look the same on every machine. */
export const makeRandom = (seed: number) => {
  let state = seed;
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
  const whole = (from: number, to: number) => from + Math.floor(next() * (to - from + 1));
  return {
    chance: (share: number) => next() < share,
    /** Both ends included. */
    whole,
    pick: <T>(items: readonly T[]): T => items[whole(0, items.length - 1)] as T,
    /** Some of the items, none twice. */
    some: <T>(items: readonly T[], count: number): T[] => {
      const left = [...items];
      return Array.from(
        { length: Math.min(count, items.length) },
        () => left.splice(whole(0, left.length - 1), 1)[0] as T,
      );
    },
  };
};

export type Random = ReturnType<typeof makeRandom>;
