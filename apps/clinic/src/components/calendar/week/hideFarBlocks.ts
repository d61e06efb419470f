import type { hideFarBlocks as hideInBrowsers } from './hideFarBlocks.web';

/** Phones show fewer blocks, and lay them out on another thread. */
export const hideFarBlocks: typeof hideInBrowsers = () => ({ keep: () => {}, end: () => {} });
