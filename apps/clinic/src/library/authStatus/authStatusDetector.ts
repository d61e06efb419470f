import { appState } from '#/device/appState';
import { followSyncStatus } from '../data/followSyncStatus';
import { system$ } from '../data/system';
import { createLogger } from '../logging/createLogger';
import { authFailureSignal$, explicitSignOut$, session$, sessionExpired$ } from '../session/state';
import { rememberLastAuthenticatedUser } from './lastAuthenticatedUser';
import { probeSession } from './probeSession';

const logger = createLogger('authStatusDetector');

const probeIfOverdue = () => {
  const expiresAtMs = (session$.peek()?.expires_at ?? 0) * 1000;
  if (expiresAtMs && expiresAtMs <= Date.now()) void probeSession();
};

const probeOnDownloadErrors = () => {
  let known: string | undefined;
  followSyncStatus(({ dataFlowStatus: { downloadError } }) => {
    // `downloadError` stays set until a download succeeds, but each status has a new object for it.
    if (downloadError && downloadError.message !== known) void probeSession();
    known = downloadError?.message;
  });
};

const reconnectOnRecovery = () => {
  sessionExpired$.onChange(({ value: isExpired }) => {
    // A sign-out clears the flag too, while the database is being wiped.
    if (isExpired || !session$.peek() || explicitSignOut$.peek()) return;
    logger.log('session recovered; reconnecting to flush queued uploads');
    // A database that is still being opened connects by itself.
    system$
      .peek()
      ?.forceReconnect()
      .catch((error) => logger.warn('Reconnecting failed', error));
  });
};

/** Notices when the session is really gone, and when it is back. Called once, at start. */
export const startAuthStatusDetector = () => {
  void rememberLastAuthenticatedUser();
  authFailureSignal$.onChange(() => void probeSession());
  probeOnDownloadErrors();
  probeIfOverdue();
  session$.onChange(probeIfOverdue);
  appState.subscribe((state) => {
    if (state === 'active') probeIfOverdue();
  });
  reconnectOnRecovery();
};
