import type { JSHandle, Page } from 'playwright-core';
import { withDeadline } from '../../apps/clinic/src/library/session/deadlines.ts';

/** What is not there by then never will be. */
export const PATIENCE_MS = 30_000;
/** How long a hand keeps a button down. What is opened may be read meanwhile; the time counts from the release. */
export const PRESS_MS = 80;

type Wait = {
  /** Ends the press, or is the key: the time begins with it. */
  event: 'click' | 'input' | 'pointerup';
  press: () => Promise<unknown>;
  /** A function in the page. It is asked when the event comes, and then once a frame. */
  isShown: JSHandle<() => boolean>;
  /** What is waited for, as an error would name it. */
  what: string;
};

/** From the end of a press, or from a key, to the frame that shows what was wanted, in milliseconds. */
export const timeUntil = async (page: Page, { event, press, isShown, what }: Wait): Promise<number> => {
  // Listening comes first, and is waited for: on a busy page a press may overtake what was asked of the page before.
  const watch = await page.evaluateHandle(
    ({ event, isShown }) => {
      const time = new Promise<number>((resolve) => {
        const begin = () => {
          const startedAt = performance.now();
          const look = () => {
            if (isShown()) resolve(performance.now() - startedAt);
            else requestAnimationFrame(look);
          };
          look();
        };
        document.addEventListener(event, begin, { capture: true, once: true });
      });
      return { time };
    },
    { event, isShown },
  );
  await press();
  return withDeadline(
    watch.evaluate(({ time }) => time),
    PATIENCE_MS,
    what,
  );
};
