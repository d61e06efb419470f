import { makeReport } from './makeReport.ts';

/** Who waits for a piece of work. */
export type Waiting = {
  /** An account, a device or a network. */
  key: string;
  /** Of what kind the work is. */
  kind?: string;
  /** Goes before all of its kind who wait already: in a flood, those who came first have given up by their turn. */
  isNext?: boolean;
  /** Stands in the queue as long as others would there, but takes no turn from anybody: its work is only a pause. */
  isIdle?: boolean;
  /** Work that nobody waits for any more is dropped, and rejected with the signal's reason. */
  signal?: AbortSignal;
};

type Place = { begin: () => void; isIdle?: boolean };
/** Whose turn it is, and how many of them have work to be done. */
type Queue = { places: Set<Place>; busy: number };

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

  const leaveQueue = (queue: Queue, place: Place) => {
    if (queue.places.delete(place) && !place.isIdle) queue.busy--;
  };

  /** Takes out the first of a queue that has work, and lets go the idle ones before it. */
  const firstOf = (queue: Queue): (() => void) | undefined => {
    for (const place of queue.places) {
      leaveQueue(queue, place);
      if (!place.isIdle) return place.begin;
      place.begin();
    }
    return undefined;
  };

  /** Takes out the first that waits. Its kind and its key go to the end, and those of which nobody waits any more. */
  const next = (): (() => void) | undefined => {
    for (const [kind, keys] of kinds) {
      kinds.delete(kind);
      for (const [key, queue] of keys) {
        keys.delete(key);
        const begin = firstOf(queue);
        if (!begin) continue;
        if (queue.places.size > 0) keys.set(key, queue);
        if (keys.size > 0) kinds.set(kind, keys);
        return begin;
      }
    }
    return undefined;
  };

  const enqueue = ({ key, kind = '', isNext, isIdle, signal }: Waiting) =>
    new Promise<void>((resolve, reject) => {
      const keys = kinds.get(kind) ?? new Map<string, Queue>();
      const queue = keys.get(key) ?? { places: new Set(), busy: 0 };
      if (queue.busy >= mostWaiting) {
        report(`${mostWaiting} wait already.`);
        return reject(new TooManyWaiting());
      }
      const leave = () => {
        leaveQueue(queue, place);
        reject(signal?.reason);
      };
      const begin = () => {
        signal?.removeEventListener('abort', leave);
        resolve();
      };
      const place = { begin, isIdle };
      signal?.addEventListener('abort', leave);
      queue.places.add(place);
      if (!isIdle) queue.busy++;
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
