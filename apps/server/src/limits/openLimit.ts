/**
 * Counts what is held open, such as lines and long polls: at most `most` for each key. Whoever opens more closes the
 * oldest, since a device that has lost its line leaves some behind, and nobody hears of it for minutes.
 *
 *     const leave = lines.enter(userId, () => socket.terminate());
 */
export const makeOpenLimit = (most: number) => {
  const open = new Map<string, Set<() => void>>();

  return {
    isFull: (key: string): boolean => (open.get(key)?.size ?? 0) >= most,
    /** Returns what must be called when it is closed. */
    enter: (key: string, close: () => void): (() => void) => {
      const own = open.get(key) ?? new Set();
      open.set(key, own);
      // A function of its own, also when the same is given twice.
      const end = () => close();
      own.add(end);
      const leave = () => {
        own.delete(end);
        if (own.size === 0 && open.get(key) === own) open.delete(key);
      };
      const [oldest] = own;
      if (own.size > most && oldest) {
        own.delete(oldest);
        oldest();
      }
      return leave;
    },
  };
};
