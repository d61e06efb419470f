import {
  AndroidImportance,
  getPermissionsAsync,
  requestPermissionsAsync,
  setNotificationChannelAsync,
} from 'expo-notifications';
import { Linking, Platform } from 'react-native';
import notifee, { EventType, type NotificationPressAction } from 'react-native-notify-kit';
import { drawSoon } from './drawSoon';
import type { NotificationContent, OngoingNotifications } from './Transfers';

/** The buttons of notifications are links into the application; the body of one only opens it. */
const follow = async (pressed?: NotificationPressAction) => {
  if (pressed?.id.includes('://')) await Linking.openURL(pressed.id);
};

/** Follows pressed buttons, also the one that has just started the application. */
const followButtons = async () => {
  notifee.onForegroundEvent(({ type, detail }) => {
    if (type === EventType.ACTION_PRESS) void follow(detail.pressAction);
  });
  notifee.onBackgroundEvent(async ({ type, detail }) => {
    if (type === EventType.ACTION_PRESS) await follow(detail.pressAction);
  });
  await follow((await notifee.getInitialNotification())?.pressAction);
};
/** iOS has no notifications that stay and change. */
const isSupported = Platform.OS === 'android';
if (isSupported) followButtons().catch(() => {});

const isActive = async (id: string) =>
  (await notifee.getDisplayedNotifications()).some(({ notification }) => notification.id === id);

/**
 * Android takes a notification as a whole, also for an update. From version 16 on it could promote it, with the short
 * text in the status bar, but `react-native-notify-kit` doesn't support that.
 */
const display = async (
  id: string,
  channelId: string,
  { title, text, value, max, indeterminate, actions }: NotificationContent,
) => {
  await notifee.displayNotification({
    id,
    title,
    body: text,
    android: {
      channelId,
      // The icon of the application would be a white square here. This one is named by the plugin of
      // "expo-notifications".
      smallIcon: 'notification_icon',
      ongoing: true,
      onlyAlertOnce: true,
      progress: { current: value, max, indeterminate },
      actions: actions?.map((action) => ({
        title: action.title,
        pressAction: { id: action.deepLinkUrl, launchActivity: 'default' },
      })),
    },
  });
  return { ok: true };
};

const channels = new Map<string, string>();

export const ongoingNotifications: OngoingNotifications = {
  isSupported,
  drawSoon,
  start: async (content, { notificationId, channelId }) => {
    channels.set(notificationId, channelId);
    return display(notificationId, channelId, content);
  },
  update: async (id, content) => {
    const channelId = channels.get(id);
    return channelId && (await isActive(id)) ? display(id, channelId, content) : { ok: false, reason: 'not_found' };
  },
  stop: (id) => notifee.cancelNotification(id),
  isActive,
  createChannel: async (id, name) => {
    await setNotificationChannelAsync(id, {
      name,
      importance: AndroidImportance.LOW,
      enableVibrate: false,
      showBadge: false,
    });
  },
  readPermission: () => getPermissionsAsync(),
  requestPermission: () => requestPermissionsAsync(),
};
