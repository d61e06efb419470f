import type { Page } from 'playwright-core';

/** Begins to look for a text on a page; the answer waits for it, and tells the time at which it was there. */
export const whenShown = async (page: Page, wanted: string): Promise<() => Promise<number>> => {
  const shown = await page.evaluateHandle(
    (wanted) => ({
      time: new Promise<number>((resolve) => {
        const look = () => {
          if (document.body.textContent?.includes(wanted)) resolve(Date.now());
          else requestAnimationFrame(look);
        };
        look();
      }),
    }),
    wanted,
  );
  return () => shown.evaluate(({ time }) => time);
};
