import { setImmediate } from 'node:timers/promises';
import type { Store } from '../store/store.ts';
import { longWritesOf } from './longWrites.ts';

/** The length of a step, for which everybody else waits. Its commit comes on top. */
const STEP_MS = 10;

/** Work with more steps is long, and needs `longWrites`. */
const SHORT_WORK_STEPS = 50;

/** Turns of the event loop that a request takes from its arrival to its answer. */
const TURNS = 4;

/** Lets everybody else be served; throws if the signal is aborted. */
export const rest = async (signal?: AbortSignal): Promise<void> => {
  for (let turn = 0; turn < TURNS; turn++) await setImmediate();
  signal?.throwIfAborted();
};

/**
 * Handles many things in transactions so short that nobody waits for them. What was handled when the server ends is
 * kept: the next start must know where to go on.
 *
 *     await inSteps(store, signal, rowIds, (id) => rows.remove('todos', id));
 *
 * `inTurn` runs each step, for work that many could ask for at once.
 */
export const inSteps = async <T>(
  store: Store,
  signal: AbortSignal,
  items: Iterable<T>,
  handle: (item: T) => void,
  inTurn = (step: () => Promise<void>): Promise<void> => step(),
): Promise<void> => {
  const left = items[Symbol.iterator]();
  let next = left.next();
  const step = () => {
    const end = performance.now() + STEP_MS;
    do {
      if (next.done) return;
      handle(next.value);
      next = left.next();
    } while (performance.now() < end);
  };
  const takeStep = ({ transaction }: Pick<Store, 'transaction'>) =>
    inTurn(async () => {
      transaction(step);
      await rest(signal);
    });
  for (let steps = 0; steps < SHORT_WORK_STEPS && !next.done; steps += 1) await takeStep(store);
  if (next.done) return;

  const longWrites = longWritesOf(store);
  const end = longWrites.begin();
  try {
    while (!next.done) {
      await takeStep(longWrites);
      await longWrites.keepUp();
    }
  } finally {
    await end();
  }
};

/** Repeats `doSome` in such short transactions, until it returns false: nothing was left to do. */
export const untilDone = (store: Store, signal: AbortSignal, doSome: () => boolean): Promise<void> => {
  let hasMore = true;
  function* turns() {
    while (hasMore) yield;
  }
  return inSteps(store, signal, turns(), () => {
    hasMore = doSome();
  });
};
