import { observable } from '@legendapp/state';

const MINUTE_MS = 60_000;

/** Advances with each minute while a calendar is open. */
export const currentTime$ = observable(new Date());

/** Returns what ends it. */
export const followClock = () => {
  let next: ReturnType<typeof setTimeout>;
  const tick = () => {
    currentTime$.set(new Date());
    next = setTimeout(tick, MINUTE_MS - (Date.now() % MINUTE_MS));
  };
  tick();
  return () => clearTimeout(next);
};
