import { observable } from '@legendapp/state';

/** The store fills it: the first screens show it without knowing the store. */
export const supportUnreadCount$ = observable(0);
