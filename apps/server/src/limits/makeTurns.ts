import { makeReport } from './makeReport.ts';

/** Who waits for a piece of work. */
export type Waiting = {
  /** An account, a device or a network. */
  key: string;
  /** Of what kind the work is. */
  kind?: string;
  /** Goes before all of its kind who wait already: in a flood, those who came first have given up by their turn. */
  isNext?: boolean;
  /** Work that nobody waits for any more is dropped, and rejected with the signal's reason. */
  signal?: AbortSignal;
};

/** One key has asked for more than may wait. */
export class TooManyWaiting extends Error {}

/**
 * Runs at most `mostAtOnce` pieces of work at once. The others queue, and take turns (round robin): first the kinds of
 * work, and among those of one kind the keys. So somebody who asks for hundreds holds up only their own, and a thousand
 * sign-ins no new account. Of each key at most `mostWaiting` are kept.
 */
export const makeTurns = (name: string, mostAtOnce: number, mostWaiting: number) => {
  const report = makeReport(name);
  const kinds = new Map<string, Map<string, Set<() => void>>>();
  let running = 0;

  /** Takes out the first that waits. Its kind and its key go to the end, and those of which nobody waits any more. */
  const next = (): (() => void) | undefined => {
    for (const [kind, keys] of kinds) {
      kinds.delete(kind);
      for (const [key, queue] of keys) {
        keys.delete(key);
        const [begin] = queue;
        if (!begin) continue;
        queue.delete(begin);
        if (queue.size > 0) keys.set(key, queue);
        if (keys.size > 0) kinds.set(kind, keys);
        return begin;
      }
    }
    return undefined;
  };

  const enqueue = ({ key, kind = '', isNext, signal }: Waiting) =>
    new Promise<void>((resolve, reject) => {
      const keys = kinds.get(kind) ?? new Map<string, Set<() => void>>();
      const queue = keys.get(key) ?? new Set();
      if (queue.size >= mostWaiting) {
        report(`${mostWaiting} wait already.`);
        return reject(new TooManyWaiting());
      }
      const leave = () => {
        queue.delete(begin);
        reject(signal?.reason);
      };
      const begin = () => {
        signal?.removeEventListener('abort', leave);
        resolve();
      };
      signal?.addEventListener('abort', leave);
      queue.add(begin);
      kinds.set(kind, isNext ? new Map([[key, queue], ...keys]) : keys.set(key, queue));
    });

  return async <T>(work: () => Promise<T>, waiting: Waiting): Promise<T> => {
    waiting.signal?.throwIfAborted();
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
