import { makeReport } from './makeReport.ts';

/** Who waits for a piece of work. */
export type Waiting = {
  /** An account, a device or a network. */
  key: string;
  /** Of what kind the work is. */
  kind?: string;
  /** Goes before all of its kind who wait already: in a flood, those who came first have given up by their turn. */
  isNext?: boolean;
  /** Waits as long as others would in its place, but takes no turn from anybody: its work is only a pause. */
  isIdle?: boolean;
  /** Work that nobody waits for any more is dropped, and rejected with the signal's reason. */
  signal?: AbortSignal;
};

type Place = { begin: () => void; isIdle?: boolean };
type Queue = Set<Place>;

/** One key has asked for more than may wait. */
export class TooManyWaiting extends Error {}

/**
 * Runs at most `mostAtOnce` pieces of work at once. The others queue, and take turns (round robin): first the kinds of
 * work, and among those of one kind the keys. So somebody who asks for hundreds holds up only their own, and a thousand
 * sign-ins no new account. Of each key at most `mostWaiting` are kept.
 */
export const makeTurns = (name: string, mostAtOnce: number, mostWaiting: number) => {
  const report = makeReport(name);
  const kinds = new Map<string, Map<string, Queue>>();
  let running = 0;

  /** Takes out the first that waits. Its key goes to the end, and so do those before it that are idle: they are let go. */
  const firstOf = (keys: Map<string, Queue>): Place | undefined => {
    let unasked = keys.size;
    for (const [key, queue] of keys) {
      if (unasked-- === 0) return undefined;
      keys.delete(key);
      const [place] = queue;
      if (!place) continue;
      queue.delete(place);
      if (queue.size > 0) keys.set(key, queue);
      if (!place.isIdle) return place;
      place.begin();
    }
    return undefined;
  };

  /** The next one that has work. Its kind goes to the end, too. */
  const next = (): (() => void) | undefined => {
    for (const [kind, keys] of kinds) {
      kinds.delete(kind);
      const place = firstOf(keys);
      if (keys.size > 0) kinds.set(kind, keys);
      if (place) return place.begin;
    }
    return undefined;
  };

  const enqueue = ({ key, kind = '', isNext, isIdle, signal }: Waiting) =>
    new Promise<void>((resolve, reject) => {
      const keys = kinds.get(kind) ?? new Map<string, Queue>();
      const queue = keys.get(key) ?? new Set();
      if (queue.size >= mostWaiting) {
        report(`${mostWaiting} wait already.`);
        return reject(new TooManyWaiting());
      }
      const leave = () => {
        queue.delete(place);
        reject(signal?.reason);
      };
      const begin = () => {
        signal?.removeEventListener('abort', leave);
        resolve();
      };
      const place = { begin, isIdle };
      signal?.addEventListener('abort', leave);
      queue.add(place);
      kinds.set(kind, isNext ? new Map([[key, queue], ...keys]) : keys.set(key, queue));
    });

  return async <T>(work: () => Promise<T>, waiting: Waiting): Promise<T> => {
    waiting.signal?.throwIfAborted();
    if (waiting.isIdle) {
      if (running >= mostAtOnce) await enqueue(waiting);
      return work();
    }
    if (running < mostAtOnce) running++;
    else await enqueue(waiting);
    try {
      return await work();
    } finally {
      const begin = next();
      if (begin) begin();
      else running--;
    }
  };
};
