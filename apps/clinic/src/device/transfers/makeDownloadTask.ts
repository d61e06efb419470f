/*
 * Gives a plain fetching function the shape of a system download task. `start` runs the function
 * and passes its progress and outcome to the listeners, and `stop` aborts the signal that the
 * function received.
 */
import type { DownloadTask } from './Transfers';

type Progress = Parameters<Parameters<DownloadTask['progress']>[0]>[0];

/** A task over a function that fetches a whole file. A stopped one tells nothing more. */
export const makeDownloadTask = (
  id: string,
  fetchWhole: (signal: AbortSignal, onProgress: (progress: Progress) => void) => Promise<void>,
): DownloadTask => {
  const stopped = new AbortController();
  const listeners: {
    begin?: () => void;
    progress?: (progress: Progress) => void;
    done?: () => void;
    error?: (failure: { error: string }) => void;
  } = {};
  const listenTo =
    <Name extends keyof typeof listeners>(name: Name) =>
    (listener: (typeof listeners)[Name]) => {
      // There is one listener for each event, and a later one replaces it. Those set before
      // `start` miss nothing.
      listeners[name] = listener;
      return task;
    };
  const task: DownloadTask = {
    id,
    state: 'PENDING',
    begin: listenTo('begin'),
    progress: listenTo('progress'),
    done: listenTo('done'),
    error: listenTo('error'),
    start: () => {
      task.state = 'DOWNLOADING';
      listeners.begin?.();
      fetchWhole(stopped.signal, (progress) => listeners.progress?.(progress)).then(
        () => {
          if (stopped.signal.aborted) return;
          task.state = 'DONE';
          listeners.done?.();
        },
        (error) => {
          // An aborted fetch usually ends here, as a rejection. Without this check the state would
          // go from STOPPED to FAILED, and the caller would hear of an error it caused itself.
          if (stopped.signal.aborted) return;
          task.state = 'FAILED';
          listeners.error?.({ error: String(error) });
        },
      );
    },
    stop: async () => {
      task.state = 'STOPPED';
      stopped.abort();
    },
  };
  return task;
};
