import { useValue } from '@legendapp/state/react';
import { supportUnreadCount$ } from './unreadCount';

/** The number of unread answers; 0 until the conversations are loaded. */
export const useSupportUnreadCount = (): number => useValue(supportUnreadCount$);
