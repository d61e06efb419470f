/** Pages sync while they are open, and need not say so. */
export const presentNotificationsQuietly = () => {};
export const showSyncNotification = async () => {};
export const clearSyncNotification = async () => {};
