import { appState } from '#/device/appState';
import { isTrulyOffline$ } from '#/library/session/offline';
import { explicitSignOut$, session$ } from '#/library/session/state';
import { forgetStoredSession } from '../session/storedSession';
import { clearSupportSession, endSupportSession, getSupportSession } from '../session/supportSession';
import { createSupportRealtime, type SupportRealtimeEvent } from './createSupportRealtime';

export type SupportRealtimeHandler = {
  onEvent: (event: SupportRealtimeEvent) => void;
  onConnected: () => void;
};

/*
 * The application's only connection to the helpdesk. It is open while a user is signed in and online, the application
 * is in the foreground, and a handler is registered.
 */

let handler: SupportRealtimeHandler | null = null;
/** Refusals in a row. After the first, a new session is tried; a second one is final. */
let refusals = 0;
/** The user for whom the connection was opened. */
let connectedUserId: string | undefined;

const userIdNow = () => session$.peek()?.user.id;

const realtime = createSupportRealtime({
  getSession: getSupportSession,
  createWebSocket: (url) => new WebSocket(url),
  onEvent: (event) => handler?.onEvent(event),
  onConnected: () => {
    refusals = 0;
    handler?.onConnected();
  },
  onRejected: (session) => {
    refusals += 1;
    void endSupportSession(session).then(() => {
      if (refusals === 1) follow();
    });
  },
});

const follow = () => {
  const userId = userIdNow();
  // Another tab may have signed somebody else in, who must get nothing of the former user's.
  if (userId !== connectedUserId) {
    realtime.stop();
    if (connectedUserId) void forgetStoredSession(connectedUserId);
  }
  connectedUserId = userId;
  const isWanted = handler && userId && !isTrulyOffline$.peek() && appState.current() === 'active';
  if (isWanted) realtime.start();
  else realtime.stop();
};

const followAnew = () => {
  refusals = 0;
  follow();
};

/** Replaces the handler of all events; null removes it. */
export const registerSupportRealtime = (next: SupportRealtimeHandler | null): void => {
  handler = next;
  follow();
};

export const isSupportRealtimeConnected = () => realtime.isConnected();

export const resetSupportRealtime = (): void => {
  handler = null;
  realtime.stop();
};

appState.subscribe(followAnew);
isTrulyOffline$.onChange(followAnew);
session$.onChange(followAnew);
// A sign-out doesn't load this file, and removes the stored session itself. This clears the one in memory.
explicitSignOut$.onChange(({ value: isLeaving }) => {
  if (isLeaving) void clearSupportSession(userIdNow()).then(resetSupportRealtime);
});
