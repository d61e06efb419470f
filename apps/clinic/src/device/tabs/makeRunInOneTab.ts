import type { RunInOneTab, TabTracker } from './TabTracker';

/*
 * The browser's own lock sees to it that no two tabs are at work, and passes on when a page is closed, crashes or is
 * discarded. But a page that is only suspended keeps it: Chromium suspends none that holds a lock, Safari does, and a
 * phone may leave it so for days. So the tab in the foreground asks the one at work whether it is awake. When several
 * questions in a row stay without an answer, it takes the lock away. The other page hears of it as soon as it wakes.
 */

const ASK = 'one-tab:ask';
const AWAKE = 'one-tab:awake';
const QUESTION_EVERY_MS = 10_000;
const MAX_UNANSWERED = 3;

const answerQuestions = (tracker: TabTracker, name: string) => {
  const answer = () => tracker.postMessage({ type: AWAKE, name });
  answer();
  return tracker.registerMessageHandler((message) => {
    if (message.type === ASK && message.name === name) answer();
  });
};

const watchForSilence = (tracker: TabTracker, name: string, onSilence: () => void) => {
  let unanswered = 0;
  let lastTime = Date.now();
  const stopListening = tracker.registerMessageHandler((message) => {
    if (message.type === AWAKE && message.name === name) unanswered = 0;
  });
  const timer = setInterval(() => {
    const pause = Date.now() - lastTime;
    lastTime = Date.now();
    // After a long pause the whole device has slept, and the other tab had no time to answer.
    if (document.hidden || pause > 2 * QUESTION_EVERY_MS) unanswered = 0;
    else if (unanswered === MAX_UNANSWERED) return onSilence();
    unanswered++;
    tracker.postMessage({ type: ASK, name });
  }, QUESTION_EVERY_MS);
  return () => {
    clearInterval(timer);
    stopListening();
  };
};

export const makeRunInOneTab =
  (tracker: TabTracker): RunInOneTab =>
  (name, work, signal) =>
    new Promise((tellWhetherBegun) => {
      const locks = globalThis.navigator?.locks;

      /** Resolves with false when the work did not begin, or was taken away. */
      const workUnderLock = async (options: LockOptions, onBegin = () => {}): Promise<boolean> => {
        const lost = new AbortController();
        let running: Promise<void> | undefined;
        let isDone = false;
        const begin = async (lock: Lock | null) => {
          if (!lock || signal.aborted) return signal.aborted;
          onBegin();
          tellWhetherBegun(true);
          const stopAnswering = answerQuestions(tracker, name);
          lost.signal.addEventListener('abort', stopAnswering);
          running = work(lost.signal).finally(() => {
            isDone = true;
            stopAnswering();
          });
          await running;
          return true;
        };
        try {
          return await locks.request(name, options, begin);
        } catch (error) {
          if (isDone || (error as Error).name !== 'AbortError') throw error;
          lost.abort();
          await running;
          return false;
        }
      };

      const waitForTurn = async () => {
        let isSilent = false;
        const patience = new AbortController();
        const giveUp = () => patience.abort();
        signal.addEventListener('abort', giveUp);
        const stopWatching = watchForSilence(tracker, name, () => {
          isSilent = true;
          giveUp();
        });
        const isOver = await workUnderLock({ signal: patience.signal }, stopWatching);
        stopWatching();
        signal.removeEventListener('abort', giveUp);
        return isOver || (isSilent && !signal.aborted && workUnderLock({ steal: true }));
      };

      const takeTurns = async () => {
        if (!locks) {
          tellWhetherBegun(true);
          return work(new AbortController().signal);
        }
        let isOver = await workUnderLock({ ifAvailable: true });
        tellWhetherBegun(false);
        while (!isOver && !signal.aborted) isOver = await waitForTurn();
      };
      takeTurns();
    });
