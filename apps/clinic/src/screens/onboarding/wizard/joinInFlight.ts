/** Holds the promise of the work that is under way, if any. */
export type InFlight<T> = { current: Promise<T> | null };

/** Starts the work, or returns the promise of the one that is already under way. */
export const joinInFlight = <T>(slot: InFlight<T>, start: () => Promise<T>): Promise<T> => {
  if (slot.current) return slot.current;
  const running: Promise<T> = start().finally(() => {
    if (slot.current === running) slot.current = null;
  });
  slot.current = running;
  return running;
};
