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

/** Updates the widget whenever the data or the session change. Returns a function that ends that. */
export const initWidgetRefreshTriggers = (): (() => void) => {
  if (isRegistered) return () => {};
  isRegistered = true;
  logger.log('widget refresh triggers registered');

  let pending: ReturnType<typeof setTimeout> | undefined;
  const refreshSoon = (reason: string) => {
    clearTimeout(pending);
    // Debounced: sync reports each of its steps, mostly while nobody sees the home screen.
    pending = setTimeout(() => refresh(reason, { onlyChanges: true }), DEBOUNCE_MS);
  };

  let lastUserId: string | undefined;
  const stops = [
    appState.subscribe((state) => {
      if (state === 'active') refreshSoon('app foregrounded');
      // Neither debounced nor retried: the system may stop the application at any moment.
      if (state === 'background') refresh('app backgrounded', { retryOnLock: false });
    }),
    followSyncStatus(() => refreshSoon('powersync status changed')),
    // Remove the names from the home screen when the user signs out, here or from another device, and when a colleague
    // signs in after the session expired.
    observe(() => {
      const session = session$.get();
      const isOtherUser = !!session && !!lastUserId && session.user.id !== lastUserId;
      lastUserId = session?.user.id ?? lastUserId;
      if (session !== null && !explicitSignOut$.get() && !isOtherUser) return;
      publishSignedOutWidget().catch((error) => logger.warn('The signed-out widget could not be drawn', error));
    }),
  ];

  return () => {
    for (const stop of stops) stop();
    clearTimeout(pending);
    isRegistered = false;
  };
};
