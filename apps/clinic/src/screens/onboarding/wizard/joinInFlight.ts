/** Holds the work that is under way, if any. */
export type InFlight<T> = { current: Promise<T> | null };

/** Whoever asks while the work is under way gets its outcome, and starts no second one. */
export const joinInFlight = <T>(slot: InFlight<T>, start: () => Promise<T>): Promise<T> => {
  if (slot.current) return slot.current;
  const running: Promise<T> = start().finally(() => {
    if (slot.current === running) slot.current = null;
  });
  slot.current = running;
  return running;
};
