import { firefox, type Page } from 'playwright-core';
import type { TouchesOn } from './fingerOn.ts';

type Session = { sessionId: string; send: (command: string, parameters: object) => Promise<unknown> };
type Touchscreen = { _session: Session; tap: (progress: unknown, x: number, y: number) => Promise<void> };

const touchscreenOf = (page: Page) => {
  const { _connection: connection } = firefox as unknown as {
    _connection: { toImpl: (page: Page) => { delegate: { rawTouchscreen: Touchscreen } } };
  };
  return connection.toImpl(page).delegate.rawTouchscreen;
};

const touchesIn = (session: Session): Awaited<ReturnType<TouchesOn>> => {
  let fingers: object[][] = [];
  return (type, ...points) => {
    const down = type === 'touchStart' ? [{ type: 'pointerDown', button: 0 }] : [];
    fingers =
      type === 'touchEnd'
        ? fingers.map(() => [{ type: 'pointerUp', button: 0 }])
        : points.map((point) => [{ type: 'pointerMove', ...point }, ...down]);
    const parameters = { pointerType: 'touch' };
    const actions = fingers.map((steps, id) => ({ type: 'pointer', id: `finger${id}`, parameters, actions: steps }));
    return session.send('input.performActions', { context: session.sessionId, actions });
  };
};

export const touchesInFirefox: TouchesOn = async (page) => touchesIn(touchscreenOf(page)._session);

/** Playwright's own taps do nothing in Firefox. */
export const mendTaps = (page: Page) => {
  const touchscreens: Touchscreen = Object.getPrototypeOf(touchscreenOf(page));
  touchscreens.tap = async function (this: Touchscreen, _, x, y) {
    const touch = touchesIn(this._session);
    await touch('touchStart', { x, y });
    await touch('touchEnd');
  };
};
