/*
 * Records the gaps between animation frames while an action runs, through globals in the page.
 */
import type { Page } from 'playwright-core';

export type Watched = typeof globalThis & { frameTimes: number[]; drawn: number };

/** Measures how long each frame takes during `act`, and how many components React renders meanwhile. */
export const watchFrames = async (page: Page, act: () => Promise<unknown>) => {
  await page.evaluate(() => {
    const watched = globalThis as Watched;
    const frameTimes: number[] = [];
    Object.assign(watched, { frameTimes, drawn: 0 });
    let last: number | undefined;
    const see = (now: number) => {
      // The first frame has no predecessor: frames at 100, 116 and 150 ms give 16 and 34.
      if (last !== undefined) frameTimes.push(now - last);
      last = now;
      if (watched.frameTimes === frameTimes) requestAnimationFrame(see);
    };
    requestAnimationFrame(see);
  });
  await act();
  return page.evaluate(() => {
    const watched = globalThis as Watched;
    const { frameTimes: frames, drawn } = watched;
    // Another array in its place ends the loop above, which compares the two.
    watched.frameTimes = [];
    return { frames, drawn };
  });
};
