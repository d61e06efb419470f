import { links } from '#/device/links';

/** Hands over an address that the server gave: a file to save, or a page that leads back here. */
export const openUrl = (url: string): Promise<void> => links.openHere(url);
