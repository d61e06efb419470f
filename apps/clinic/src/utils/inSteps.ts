import { abortError } from './abortError';

export type Steps = {
  signal?: AbortSignal;
  /** From 0 to 1. */
  onProgress?: (done: number) => void;
};

/** Short enough for a frame to be drawn on time. */
const STEP_MS = 8;

/**
 * Lets the event loop go on, so that the screen is drawn and presses are handled. Not with a timer: in a hidden tab
 * those run only once a second.
 */
export const yieldToScreen = () =>
  new Promise<void>((resolve) => {
    if (typeof MessageChannel === 'undefined') return void setTimeout(resolve);
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });

export const throwIfAborted = (signal: AbortSignal | undefined) => {
  if (signal?.aborted) throw signal.reason ?? abortError();
};

/** Goes through a long list without blocking the screen; it reports its progress and can be aborted. */
export const inSteps = async <Item>(
  items: readonly Item[],
  work: (item: Item, index: number) => void,
  { signal, onProgress }: Steps = {},
) => {
  throwIfAborted(signal);
  let startedAt = performance.now();
  for (const [index, item] of items.entries()) {
    work(item, index);
    if (performance.now() - startedAt < STEP_MS) continue;
    onProgress?.((index + 1) / items.length);
    await yieldToScreen();
    throwIfAborted(signal);
    startedAt = performance.now();
  }
};

/** The options for one stage of a longer work, whose progress is part of the whole. */
export const stage = ({ signal, onProgress }: Steps, from: number, to: number): Steps => ({
  signal,
  onProgress: (done) => onProgress?.(from + done * (to - from)),
});
