import type { AuthBrowser } from './AuthBrowser';

export const authBrowser: AuthBrowser = {
  returnAddress: (path) => `${globalThis.location.origin}${path}`,
  open: async (url) => {
    globalThis.location.assign(url);
    return 'redirected';
  },
};
