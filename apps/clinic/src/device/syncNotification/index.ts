import {
  AndroidImportance,
  cancelScheduledNotificationAsync,
  dismissNotificationAsync,
  scheduleNotificationAsync,
  setNotificationChannelAsync,
  setNotificationHandler,
} from 'expo-notifications';

const CHANNEL = 'sync_progress';
const ID = 'background-sync-notification';

/** While the application is on the screen, a notification may be seen but not heard. */
export const presentNotificationsQuietly = () =>
  setNotificationHandler({
    handleNotification: async () => ({
      shouldShowBanner: true,
      shouldShowList: true,
      shouldPlaySound: false,
      shouldSetBadge: false,
    }),
  });

export const clearSyncNotification = async () => {
  await Promise.allSettled([dismissNotificationAsync(ID), cancelScheduledNotificationAsync(ID)]);
};

/** Says that changes are on their way, as long as that lasts. */
export const showSyncNotification = async () => {
  await setNotificationChannelAsync(CHANNEL, {
    name: 'مزامنة البيانات',
    importance: AndroidImportance.LOW,
    enableVibrate: false,
    showBadge: false,
  });
  await clearSyncNotification();
  await scheduleNotificationAsync({
    identifier: ID,
    content: {
      title: 'تجري مزامنة التغييرات',
      body: 'نقوم بحفظ التغييرات التي أجريتها على بياناتك بأمان في السحابة...',
      sticky: true,
      autoDismiss: false,
      interruptionLevel: 'passive',
    },
    trigger: { channelId: CHANNEL },
  });
};
