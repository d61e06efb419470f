import { setTimeout as pause, setImmediate } from 'node:timers/promises';
import { perStore } from '../../store/perStore.ts';
import { scopeNewsOf } from '../../store/scopeNews.ts';
import type { Store } from '../../store/store.ts';

/** Longer than a stream takes to send a few rows: some time is always left for those who save something. */
const PAUSE_MS_FOR_EACH = 1;

type Stream = {
  clientId: string;
  /** Whose news it waits for. */
  scopes: readonly string[];
};

/**
 * Wakes the streams for which a commit has news, one in each turn of the event loop, and then not again for a while.
 * Between two of them requests are answered, and what is committed meanwhile is one piece of news: if a hundred devices
 * of a clinic heard of each other's every save alone, the server would do nothing else, and everybody would wait for the
 * answer to their own.
 */
const wakingsOf = perStore((store) => {
  /** Each stream by the function that wakes it. */
  const streams = new Map<() => void, Stream>();
  const news = scopeNewsOf(store);
  /** Streams that have not yet read their news. */
  const due = new Set<() => void>();
  let isWaking = false;

  const wakeAll = async () => {
    while (due.size > 0) {
      const round = [...due];
      for (const ring of round) {
        if (!due.delete(ring)) continue;
        await setImmediate();
        ring();
      }
      await pause(round.length * PAUSE_MS_FOR_EACH, undefined, { ref: false });
    }
    isWaking = false;
  };
  store.afterCommit(() => {
    const hasNews = news.take();
    for (const [ring, { scopes }] of streams) if (scopes.some(hasNews)) due.add(ring);
    if (isWaking || due.size === 0) return;
    isWaking = true;
    void wakeAll();
  });

  return { streams, due };
});

/** Wakes the streams of one device, for what concerns it alone and was written without `store.transaction`. */
export const wakeDevice = (store: Store, clientId: string): void => {
  for (const [ring, stream] of wakingsOf(store).streams) if (stream.clientId === clientId) ring();
};

/** Wakes a device's waiting stream when a commit has news for it, or when the device has disconnected. */
export const makeAlarm = (store: Store, clientId: string, signal: AbortSignal) => {
  const { streams, due } = wakingsOf(store);
  let hasRung = false;
  let wake = () => {};
  const ring = () => {
    hasRung = true;
    wake();
  };
  const stream: Stream = { clientId, scopes: [] };
  streams.set(ring, stream);
  signal.addEventListener('abort', ring);
  return {
    hasRung: () => hasRung,
    /** To be called before the stream reads what was committed. */
    reset: () => {
      hasRung = false;
      due.delete(ring);
    },
    /** To be called with the scopes that were read: what they are changes only by news in one of them. */
    waitFor: (scopes: readonly string[]) => {
      stream.scopes = scopes;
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
      streams.delete(ring);
      due.delete(ring);
      signal.removeEventListener('abort', ring);
    },
  };
};
