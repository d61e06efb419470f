import { links } from '../links';

/** A browser has no sheet for it: the page gets a tab of its own. */
export const openInAppBrowser = (url: string) => links.open(url);
