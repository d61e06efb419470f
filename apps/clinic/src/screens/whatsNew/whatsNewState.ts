import { observable } from '@legendapp/state';

export const isWhatsNewOpen$ = observable(false);
/** Whether the notes opened by themselves when they were last opened. */
export const wasWhatsNewAutoOpened$ = observable(false);

const open = (isAutomatic: boolean) => {
  wasWhatsNewAutoOpened$.set(isAutomatic);
  isWhatsNewOpen$.set(true);
};

/** Opens the notes on the user's request. */
export const openWhatsNew = () => open(false);

/** Opens the notes without a request. */
export const announceWhatsNew = () => open(true);

export const closeWhatsNew = () => isWhatsNewOpen$.set(false);
