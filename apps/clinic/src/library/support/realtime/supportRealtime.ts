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
 * The application's one connection. It is open while somebody is signed in, online and looking, and somebody listens.
 */

let handler: SupportRealtimeHandler | null = null;
/** In a row. A second one is not answered with a new session: the helpdesk means it. */
let refusals = 0;
/** Whose connection it is. */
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
  // Another tab may have signed somebody else in: nothing of the first may reach them.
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

/** Makes this the one listener; null for none. */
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
// Signing out has no need of this file, and removes the stored session itself: what is in memory goes here.
explicitSignOut$.onChange(({ value: isLeaving }) => {
  if (isLeaving) void clearSupportSession(userIdNow()).then(resetSupportRealtime);
});
