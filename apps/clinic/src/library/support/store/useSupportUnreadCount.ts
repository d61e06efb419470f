import { useValue } from '@legendapp/state/react';
import { supportUnreadCount$ } from './unreadCount';

/** How many answers wait to be read; 0 until the conversations are loaded. */
export const useSupportUnreadCount = (): number => useValue(supportUnreadCount$);
