import type { BackTaker } from './BackTaker';
import { undoTraversals } from './undoTraversals';

let taker: BackTaker | undefined;

/** From now on the browser's back button closes what the taker has open, before it leaves the page. */
export const giveBrowserBackTo = (next: BackTaker) => {
  taker = next;
};

/** Called once, before the router begins to follow the browser's history. */
export const startBrowserBack = () => {
  const isTaken = () => taker?.isOpen() ?? false;
  const take = () => taker?.takeBack();
  // Needed also in browsers that let the event below be cancelled: of two quick presses, they do so only for the first.
  undoTraversals(isTaken, take);
  globalThis.navigation?.addEventListener('navigate', (event) => {
    const isPressedBack = event.navigationType === 'traverse' && event.userInitiated && event.cancelable;
    if (!isPressedBack || !isTaken()) return;
    event.preventDefault();
    take();
  });
};

/**
 * Makes sure that the browser's history has an entry before this one. Without any, as in a new tab, the back button
 * would leave the application, and that can't be undone.
 */
export const keepPlaceBehind = () => {
  const { history } = globalThis;
  // `undoTraversals` numbers the entries from 0.
  if (!history.state?.place) history.pushState(history.state, '');
};
