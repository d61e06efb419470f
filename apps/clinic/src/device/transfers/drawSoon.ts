import { appState } from '../appState';

/**
 * Calls `draw` after a while, or as soon as the application is out of sight: Android stops its timers there, and a
 * notification would tell of transfers that have long ended. Returns a function that cancels the call.
 */
export const drawSoon = (draw: () => void, delayMs: number): (() => void) => {
  let isWaiting = true;
  const cancel = () => {
    isWaiting = false;
    clearTimeout(timer);
    stopFollowing();
  };
  const drawNow = () => {
    if (!isWaiting) return;
    cancel();
    draw();
  };
  const timer = setTimeout(drawNow, delayMs);
  const stopFollowing = appState.subscribe((state) => {
    if (state === 'background') drawNow();
  });
  if (appState.current() === 'background') queueMicrotask(drawNow);
  return cancel;
};
