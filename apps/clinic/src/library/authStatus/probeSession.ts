/*
 * Tries to renew the Supabase session and records what that shows in `sessionExpired$`. A final
 * refusal sets the flag, a renewal clears it, and trouble with the network or server leaves it
 * alone. Callers get no result and follow the flag instead.
 */
import { createLogger } from '../logging/createLogger';
import { isWorkingOffline$ } from '../session/offline';
import { explicitSignOut$, session$, sessionExpired$ } from '../session/state';
import { supabase$ } from '../session/supabase';
import { isUnrefreshableAuthError } from './isUnrefreshableAuthError';

const logger = createLogger('authStatusDetector');

const enterExpired = (detail: string) => {
  logger.warn(`session un-refreshable (${detail}); entering expired state`);
  sessionExpired$.set(true);
};

/** Another tab has renewed the session first, so this answer was discarded. The session is still valid. */
const isDiscarded = (error: { name: string }) => error.name === 'AuthRefreshDiscardedError';

const refresh = async () => {
  try {
    const { data, error } = await supabase$.peek().auth.refreshSession();
    if (!error) {
      // Success without a session proves neither case, so the flag stays as it is.
      if (!data.session) return;
      logger.log('refresh recovered the session');
      sessionExpired$.set(false);
    } else if (isUnrefreshableAuthError(error) && !isDiscarded(error)) {
      enterExpired(`code=${error.code || 'n/a'} status=${error.status || 'n/a'}`);
    } else {
      logger.log('refresh failed but retryable (network/5xx); leaving session');
    }
  } catch (error) {
    if (isUnrefreshableAuthError(error)) enterExpired('threw');
    else logger.error('refreshSession probe threw (transient); leaving session', error);
  }
};

let isProbing = false;

/** Finds out whether the session is really gone, by renewing it. */
export const probeSession = async () => {
  if (isProbing || explicitSignOut$.peek() || sessionExpired$.peek() || isWorkingOffline$.peek() || !session$.peek())
    return;
  // Set before the first wait, so that simultaneous callers turn back above. `refresh` catches
  // what the renewal throws, so the flag is cleared again after a failure too.
  isProbing = true;
  await refresh();
  isProbing = false;
};
