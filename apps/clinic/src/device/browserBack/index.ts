import type { BackTaker } from './BackTaker';

/** A phone's own back button is heard of in another way. */
export const giveBrowserBackTo = (_taker: BackTaker) => {};
export const startBrowserBack = () => {};
export const keepPlaceBehind = () => {};
