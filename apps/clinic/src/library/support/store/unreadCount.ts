import { observable } from '@legendapp/state';

/** The number of unread answers, which the store sets. It stands apart: the first screens don't load the store. */
export const supportUnreadCount$ = observable(0);
