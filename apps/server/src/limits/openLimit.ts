import { makeReport } from './makeReport.ts';

/**
 * Counts what is held open, such as connections and long polls: at most `most` for each key. Opening one more closes
 * the oldest, since a device that has lost its network leaves some behind, which is noticed only after minutes.
 *
 *     const leave = streams.enter(userId, () => socket.terminate());
 */
export const makeOpenLimit = (name: string, most: number) => {
  const report = makeReport(name);
  const open = new Map<string, Set<() => void>>();

  return {
    isFull: (key: string): boolean => (open.get(key)?.size ?? 0) >= most,
    /** Returns a function to be called when the connection is closed. */
    enter: (key: string, close: () => void): (() => void) => {
      const own = open.get(key) ?? new Set();
      open.set(key, own);
      // A new function each time: `close` may be the same for two connections.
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
        report(`More than ${most} were open, and the oldest was closed.`);
      }
      return leave;
    },
  };
};
