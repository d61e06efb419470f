import type { JSHandle, Page } from 'playwright-core';
import { withDeadline } from '../../apps/clinic/src/library/session/deadlines.ts';

/** What takes longer counts as failed. */
export const PATIENCE_MS = 30_000;
/** How long people keep a button down. The application may prefetch meanwhile: the time counts from the release. */
export const PRESS_MS = 80;

type Wait = {
  /** The event that ends the press, or that a key causes: the time begins with it. */
  event: 'click' | 'input' | 'pointerup';
  press: () => Promise<unknown>;
  /** A function in the page, called at the event and then once a frame. */
  isShown: JSHandle<() => boolean>;
  /** What is waited for, as an error would name it. */
  what: string;
};

/** The milliseconds from the end of a press, or from a key, to the frame that shows what was wanted. */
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
