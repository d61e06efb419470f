/**
 * Runs at most `mostAtOnce` pieces of work at once. The others queue, and the keys take turns (round robin): somebody
 * who asks for hundreds holds up only their own. Work with `isFirst` goes before all other work.
 */
export const makeTurns = (mostAtOnce: number) => {
  type Waiting = Map<string, (() => void)[]>;
  const urgent: Waiting = new Map();
  const others: Waiting = new Map();
  let running = 0;

  const next = (waiting: Waiting): (() => void) | undefined => {
    const [first] = waiting;
    if (!first) return undefined;
    const [key, [begin, ...rest]] = first;
    waiting.delete(key);
    if (rest.length > 0) waiting.set(key, rest);
    return begin;
  };

  return async <T>(
    work: () => Promise<T>,
    { key, isFirst = false }: { key: string; isFirst?: boolean },
  ): Promise<T> => {
    if (running < mostAtOnce) running++;
    else {
      const waiting = isFirst ? urgent : others;
      await new Promise<void>((begin) => waiting.set(key, [...(waiting.get(key) ?? []), begin]));
    }
    try {
      return await work();
    } finally {
      const begin = next(urgent) ?? next(others);
      if (begin) begin();
      else running--;
    }
  };
};
