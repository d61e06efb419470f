import { observe } from '@legendapp/state';
import { appState } from '#/device/appState';
import { followSyncStatus } from '#/library/data/followSyncStatus';
import { createLogger } from '#/library/logging/createLogger';
import { explicitSignOut$, session$ } from '#/library/session/state';
import { publishSignedOutWidget } from './publishWidget';
import { runWidgetRefreshNow } from './refreshWidget';

const DEBOUNCE_MS = 1500;

const logger = createLogger('Widget/Triggers');

const describe = (error: unknown) =>
  error instanceof Error ? `${error.message}\n${error.stack ?? ''}` : String(error);

const refresh = (reason: string, options?: Parameters<typeof runWidgetRefreshNow>[0]) => {
  logger.log(`refreshing widget (${reason})`);
  runWidgetRefreshNow(options).catch((error) => logger.warn(`widget refresh failed: ${describe(error)}`));
};

let isRegistered = false;

/** From here on the widget follows the data and the session. Returns what ends it. */
export const initWidgetRefreshTriggers = (): (() => void) => {
  if (isRegistered) return () => {};
  isRegistered = true;
  logger.log('widget refresh triggers registered');

  let pending: ReturnType<typeof setTimeout> | undefined;
  const refreshSoon = (reason: string) => {
    clearTimeout(pending);
    // Sync tells of each of its steps, mostly while nobody sees the home screen.
    pending = setTimeout(() => refresh(reason, { onlyChanges: true }), DEBOUNCE_MS);
  };

  let lastUserId: string | undefined;
  const stops = [
    appState.subscribe((state) => {
      if (state === 'active') refreshSoon('app foregrounded');
      // At once, and only once: the system may stop the application any moment.
      if (state === 'background') refresh('app backgrounded', { retryOnLock: false });
    }),
    followSyncStatus(() => refreshSoon('powersync status changed')),
    // Whoever signed out, here or from another device, leaves no names on the home screen; nor does somebody whose
    // session expired, when a colleague signs in instead.
    observe(() => {
      const session = session$.get();
      const hasGivenWay = !!session && !!lastUserId && session.user.id !== lastUserId;
      lastUserId = session?.user.id ?? lastUserId;
      if (session !== null && !explicitSignOut$.get() && !hasGivenWay) return;
      publishSignedOutWidget().catch((error) => logger.warn('The signed-out widget could not be drawn', error));
    }),
  ];

  return () => {
    for (const stop of stops) stop();
    clearTimeout(pending);
    isRegistered = false;
  };
};
