import { openTabStore } from '#/device/keyValue';

/** A provider answers in the tab that shows its page, whatever happens in others. */
export const providerPageStore = openTabStore('device');
