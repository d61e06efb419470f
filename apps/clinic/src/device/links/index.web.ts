import type { Links } from './Links';

export type { Links };

/** Takes what a sign-in link carries out of the address bar, where it would stay in the browser's history. */
const takeAddress = () => {
  const { location, history } = globalThis;
  if (!location) return null;
  const url = location.href;
  if (/[#&](access_token|refresh_token|error_code|error_description)=/.test(location.hash)) {
    history.replaceState(history.state, '', location.pathname + location.search);
  }
  return url;
};

export const links: Links = {
  initial: async () => takeAddress(),
  // A browser loads the page anew for every address.
  subscribe: () => () => {},
};
