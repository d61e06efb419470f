import type { AuthBrowser } from './AuthBrowser';

export const authBrowser: AuthBrowser = {
  returnAddress: () => `${globalThis.location.origin}/auth/sign-in`,
  open: async (url) => {
    globalThis.location.assign(url);
    return 'redirected';
  },
};
