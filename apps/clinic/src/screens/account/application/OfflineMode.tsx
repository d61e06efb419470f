/** An installed application always works without a network: there is nothing to choose. */
export const OfflineMode = () => null;
