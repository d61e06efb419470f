import { observable } from '@legendapp/state';

export const isWhatsNewOpen$ = observable(false);
/** The layer that is open came by itself. */
export const wasWhatsNewAutoOpened$ = observable(false);

const openAs = (isAnnounced: boolean) => {
  wasWhatsNewAutoOpened$.set(isAnnounced);
  isWhatsNewOpen$.set(true);
};

/** Opened by the person. */
export const openWhatsNew = () => openAs(false);

/** Opened by itself. */
export const announceWhatsNew = () => openAs(true);

export const closeWhatsNew = () => isWhatsNewOpen$.set(false);
