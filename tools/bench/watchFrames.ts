import type { Page } from 'playwright-core';

export type Watched = typeof globalThis & { frameTimes: number[]; drawn: number };

/** How long each frame took while something went on, and how many components React drew for it. */
export const watchFrames = async (page: Page, act: () => Promise<unknown>) => {
  await page.evaluate(() => {
    const watched = globalThis as Watched;
    const frameTimes: number[] = [];
    Object.assign(watched, { frameTimes, drawn: 0 });
    let last: number | undefined;
    const see = (now: number) => {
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
    watched.frameTimes = [];
    return { frames, drawn };
  });
};
