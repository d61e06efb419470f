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

// At once when loaded: the router reads the address next, and would write it back.
const launchAddress = takeAddress();

export const links: Links = {
  initial: async () => launchAddress,
  // A browser loads the page anew for every address.
  subscribe: () => () => {},
  open: async (url) => {
    if (!url.startsWith('http')) {
      // A page of its own would stay behind, empty, once the other application has opened.
      globalThis.location.assign(url);
      return;
    }
    const page = globalThis.open(url, '_blank');
    if (!page) throw new Error('The browser let no page be opened');
    page.opener = null;
  },
  openHere: async (url) => globalThis.location.assign(url),
};
