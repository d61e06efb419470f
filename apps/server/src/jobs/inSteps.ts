import { setImmediate } from 'node:timers/promises';
import type { Store } from '../store/store.ts';

/** What others may have to wait for one step. Its commit comes on top. */
const STEP_MS = 10;

/** Lets everybody else be served, and stops if the server does. */
export const rest = async (signal: AbortSignal): Promise<void> => {
  await setImmediate();
  signal.throwIfAborted();
};

/**
 * Handles many things in transactions so short that nobody waits for them. What was handled when the server ends is kept:
 * the next start must know where to go on.
 *
 *     await inSteps(store, signal, rowIds, (id) => rows.remove('todos', id));
 */
export const inSteps = async <T>(
  store: Pick<Store, 'transaction'>,
  signal: AbortSignal,
  items: Iterable<T>,
  handle: (item: T) => void,
): Promise<void> => {
  const left = items[Symbol.iterator]();
  let next = left.next();
  while (!next.done) {
    store.transaction(() => {
      const end = performance.now() + STEP_MS;
      do {
        if (next.done) return;
        handle(next.value);
        next = left.next();
      } while (performance.now() < end);
    });
    await rest(signal);
  }
};

/** Repeats in such transactions what does a little at a time, until it says that nothing was left to do. */
export const untilDone = (
  store: Pick<Store, 'transaction'>,
  signal: AbortSignal,
  doSome: () => boolean,
): Promise<void> => {
  let hasMore = true;
  function* turns() {
    while (hasMore) yield;
  }
  return inSteps(store, signal, turns(), () => {
    hasMore = doSome();
  });
};
