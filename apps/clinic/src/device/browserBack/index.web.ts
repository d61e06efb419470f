import type { BackTaker } from './BackTaker';
import { undoTraversals } from './undoTraversals';

let taker: BackTaker | undefined;

/** From now on a press on the browser's back button is the taker's for as long as it has something open. */
export const giveBrowserBackTo = (next: BackTaker) => {
  taker = next;
};

/** Called once, before the router begins to follow the browser's history. */
export const startBrowserBack = () => {
  const isTaken = () => taker?.isOpen() ?? false;
  const take = () => taker?.takeBack();
  // Also where presses can be cancelled: of two in a hurry the browser lets only the first one be.
  undoTraversals(isTaken, take);
  globalThis.navigation?.addEventListener('navigate', (event) => {
    const isPressedBack = event.navigationType === 'traverse' && event.userInitiated && event.cancelable;
    if (!isPressedBack || !isTaken()) return;
    event.preventDefault();
    take();
  });
};
