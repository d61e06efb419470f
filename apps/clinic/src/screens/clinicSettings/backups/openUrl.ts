import { links } from '#/device/links';

/** Opens an address from the server: a file to download, or a page that leads back here. */
export const openUrl = (url: string): Promise<void> => links.openHere(url);
