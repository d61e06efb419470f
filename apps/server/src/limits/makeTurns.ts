/**
 * Lets so many pieces of work run at once. The others wait, and each key has its turn: whoever asks for hundreds waits for
 * their own, not everybody else for them. `isFirst` goes before all that isn't.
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
