import type { Page } from 'playwright-core';
import type { Point, TouchesOn } from './TouchesOn.ts';

/** Fingers on a page's screen. */
export const touchesOn: TouchesOn = async (page) => {
  if (process.env.FIREFOX) return (await import('./firefoxFingers.ts')).touchesInFirefox(page);
  const session = await page.context().newCDPSession(page);
  return (type, ...touchPoints) => session.send('Input.dispatchTouchEvent', { type, touchPoints });
};

/** A finger that rests as long as it is told, moves by ten steps, and lets go. */
export const fingerOn = async (page: Page) => {
  const touch = await touchesOn(page);
  return async ({ x, y }: Point, right: number, down: number, restMs = 0) => {
    const isDown = touch('touchStart', { x, y });
    // Were it always waited for, a finger would rest on a slow machine before it sets out.
    if (restMs > 0) await isDown.then(() => page.waitForTimeout(restMs));
    for (let step = 1; step <= 10; step++) await touch('touchMove', { x: x + right * step, y: y + down * step });
    await isDown;
    await touch('touchEnd');
  };
};

/** Chrome looks around the tip of a finger for what it may have meant; a mere point it takes as it is. */
export const fingertipOn = async (page: Page) => {
  if (process.env.FIREFOX) return ({ x, y }: Point) => page.touchscreen.tap(x, y);
  const touch = await touchesOn(page);
  return async (point: Point) => {
    await touch('touchStart', { ...point, radiusX: 14, radiusY: 14 });
    await touch('touchEnd');
  };
};
