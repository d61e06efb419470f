import type { Page } from 'playwright-core';
import type { Point, TouchesOn } from './TouchesOn.ts';

/** Puts fingers on a page, moves and lifts them. */
export const touchesOn: TouchesOn = async (page) => {
  if (process.env.FIREFOX) return (await import('./firefoxFingers.ts')).touchesInFirefox(page);
  const session = await page.context().newCDPSession(page);
  return (type, ...touchPoints) => session.send('Input.dispatchTouchEvent', { type, touchPoints });
};

/** A finger that rests for a time, moves ten times by `right` and `down`, and lets go. */
export const fingerOn = async (page: Page) => {
  const touch = await touchesOn(page);
  return async ({ x, y }: Point, right: number, down: number, restMs = 0) => {
    const isDown = touch('touchStart', { x, y });
    // Not awaited otherwise: on a slow machine, the finger would rest before it sets out.
    if (restMs > 0) await isDown.then(() => page.waitForTimeout(restMs));
    for (let step = 1; step <= 10; step++) await touch('touchMove', { x: x + right * step, y: y + down * step });
    await isDown;
    await touch('touchEnd');
  };
};

/** Taps with the width of a fingertip: Chrome looks around it for what was meant, but not around a mere point. */
export const fingertipOn = async (page: Page) => {
  if (process.env.FIREFOX) return ({ x, y }: Point) => page.touchscreen.tap(x, y);
  const touch = await touchesOn(page);
  return async (point: Point) => {
    await touch('touchStart', { ...point, radiusX: 14, radiusY: 14 });
    await touch('touchEnd');
  };
};
