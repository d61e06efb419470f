/*
 * Leaves for the provider's page and answers at once; `onBack` runs when the browser restores this
 * page from its back/forward cache.
 */
import type { AuthBrowser } from './AuthBrowser';

export const authBrowser: AuthBrowser = {
  returnAddress: (path) => `${globalThis.location.origin}${path}`,
  open: async (url, onBack) => {
    globalThis.addEventListener('pageshow', ({ persisted }) => persisted && onBack?.());
    globalThis.location.assign(url);
    return 'redirected';
  },
};
