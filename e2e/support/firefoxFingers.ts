/*
 * Gives Firefox touches, taps and scrolling by reaching through Playwright's public objects to the
 * delegate behind a page. Touches travel over the page's own session, but as a script evaluated in
 * the browser window that holds the page; taps stay pointer actions within the page. The two
 * mending functions replace methods on prototypes, so one call changes every object that shares
 * the prototype, not only the given page's.
 */
import { firefox, type Page } from 'playwright-core';
import type { TouchesOn } from './TouchesOn.ts';

type Contexts = { contexts: { context: string; clientWindow: string }[] };
type Session = { sessionId: string; send: <Answer>(command: string, parameters: object) => Promise<Answer> };
type Touchscreen = { _session: Session; tap: (progress: unknown, x: number, y: number) => Promise<void> };
type Injected = { viewportRatio: (element: Element) => Promise<number> };
type Handle = {
  evaluateInUtility: <Result>(run: (given: [Injected, Element]) => Promise<Result>, more: null) => Promise<Result>;
};
type Delegate = {
  rawTouchscreen: Touchscreen;
  scrollRectIntoViewIfNeeded: (handle: Handle) => Promise<string>;
};

/** The internal part of Playwright that drives a page. */
const delegateOf = (page: Page) => {
  const { _connection: connection } = firefox as unknown as {
    _connection: { toImpl: (page: Page) => { delegate: Delegate } };
  };
  return connection.toImpl(page).delegate;
};

/** Runs in the browser's own window instead of the page: a finger from there also scrolls what lies under it. */
const TOUCH = `(fingers, state) => {
  const { left, top } = gBrowser.selectedBrowser.getBoundingClientRect();
  const touch = ({ x, y }, id) => new Promise((done) => windowUtils.sendNativeTouchPoint(
    id, windowUtils[state], mozInnerScreenX + left + x, mozInnerScreenY + top + y, 1, 90, () => done()));
  return Promise.all(fingers.map(touch)).then(() => {});
}`;

export const touchesInFirefox: TouchesOn = async (page) => {
  const { _session: session } = delegateOf(page).rawTouchscreen;
  const own = await session.send<Contexts>('browsingContext.getTree', { root: session.sessionId });
  const windows = await session.send<Contexts>('browsingContext.getTree', { 'moz:scope': 'chrome' });
  // The page and its window are separate contexts; they belong together when both name the same
  // clientWindow.
  const context = windows.contexts.find(({ clientWindow }) => clientWindow === own.contexts[0]?.clientWindow)?.context;
  let fingers: object[] = [];
  return async (type, ...points) => {
    // A touchEnd brings no points, so the last ones are kept and lifted where they were: after a
    // move to 10, 20, TOUCH_REMOVE goes to 10, 20.
    if (type !== 'touchEnd') fingers = points;
    const state = type === 'touchEnd' ? 'TOUCH_REMOVE' : 'TOUCH_CONTACT';
    const expression = `(${TOUCH})(${JSON.stringify(fingers)}, '${state}')`;
    // With awaitPromise, this settles only after every finger's native event has called back,
    // which keeps successive touches in order.
    await session.send('script.evaluate', { expression, target: { context }, awaitPromise: true });
    // The page hears of it before its next frame.
    await page.evaluate(() => new Promise(requestAnimationFrame));
  };
};

/** Playwright's own taps do nothing in Firefox. */
export const mendTaps = (page: Page) => {
  const touchscreens: Touchscreen = Object.getPrototypeOf(delegateOf(page).rawTouchscreen);
  // A function rather than an arrow, since `this` has to be the touchscreen that is tapped, with
  // its own session.
  touchscreens.tap = async function (this: Touchscreen, _, x, y) {
    const steps = [
      { type: 'pointerMove', x, y },
      { type: 'pointerDown', button: 0 },
      { type: 'pointerUp', button: 0 },
    ];
    const finger = { type: 'pointer', id: 'finger', parameters: { pointerType: 'touch' }, actions: steps };
    await this._session.send('input.performActions', { context: this._session.sessionId, actions: [finger] });
  };
};

/** Playwright would scroll a control to the middle of the window before each press, even one in sight. */
export const mendScrolling = (page: Page) => {
  const delegates: Delegate = Object.getPrototypeOf(delegateOf(page));
  delegates.scrollRectIntoViewIfNeeded = (handle) =>
    handle.evaluateInUtility(async ([injected, element]) => {
      // A ratio above 0 means that some part is in sight: "nearest" then leaves a fully visible
      // control in place and moves a cut-off one just far enough. At 0 it goes to the centre.
      const place = (await injected.viewportRatio(element)) > 0 ? 'nearest' : 'center';
      element.scrollIntoView({ block: place, inline: place, behavior: 'instant' });
      return 'done';
    }, null);
};
