import type { Store } from '../../store/store.ts';

/** Wakes a waiting stream when something was committed, or when the device has disconnected. */
export const makeAlarm = (store: Store, signal: AbortSignal) => {
  let hasRung = false;
  let wake = () => {};
  const ring = () => {
    hasRung = true;
    wake();
  };
  const stopListening = store.afterCommit(ring);
  signal.addEventListener('abort', ring);
  return {
    hasRung: () => hasRung,
    reset: () => {
      hasRung = false;
    },
    /** True when woken, false when the time was up first. */
    wait: async (milliseconds: number) => {
      if (!hasRung) {
        await new Promise<void>((resolve) => {
          const timer = setTimeout(resolve, milliseconds);
          wake = () => {
            clearTimeout(timer);
            resolve();
          };
        });
      }
      return hasRung;
    },
    end: () => {
      stopListening();
      signal.removeEventListener('abort', ring);
    },
  };
};
