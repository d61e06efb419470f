/*
 * Finds out whether notifications are permitted, asking the user if need be, and keeps the promise
 * of the answer for as long as the module is loaded.
 */
import type { OngoingNotifications } from '#/device/transfers/Transfers';
import { createLogger } from '#/library/logging/createLogger';

const logger = createLogger('NotificationPermission');

/**
 * Errors end as false, so callers need no handling of their own. The methods are taken off their
 * object and called without it, so they must not rely on `this`.
 */
const ask = async ({ isSupported, readPermission, requestPermission }: OngoingNotifications) => {
  if (!isSupported) return false;
  try {
    const { granted, canAskAgain } = await readPermission();
    if (granted) return true;
    if (!canAskAgain) {
      logger.log('notifications denied and not re-askable; leaving it to OS settings');
      return false;
    }
    const answer = await requestPermission();
    logger.log(`notification permission ${answer.granted ? 'granted' : 'denied'}`);
    return answer.granted;
  } catch (error) {
    logger.error('notification permission request failed', error);
    return false;
  }
};

let answer: Promise<boolean> | undefined;

/** Whether transfers may be shown in notifications. People are asked once, not for each file. */
export const ensureNotificationPermission = (notifications: OngoingNotifications): Promise<boolean> => {
  // The promise is stored before it settles, so calls made meanwhile wait for the same request.
  // Later calls get the first answer, whatever `notifications` they pass.
  answer ??= ask(notifications);
  return answer;
};
