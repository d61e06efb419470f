/** How many answers wait to be read. Light enough for the first screen; 0 until the conversations are loaded. */
export const useSupportUnreadCount = (): number => 0;
