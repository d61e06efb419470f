import { clearAuthStatusOnExplicitSignOut } from '../authStatus/lastAuthenticatedUser';
import { createLogger } from '../logging/createLogger';
import { effectiveUserId$, explicitSignOut$, session$ } from '../session/state';
import { forgetSession, readSessionOnDevice, supabase$ } from '../session/supabase';
import { queryClient } from '../signedIn/queryClient';
import { forgetStoredSession } from '../support/session/storedSession';
import type { TrackEvent } from '../tracking/useTracking';
import { forgetFirstStepsDraft } from '../user/firstStepsDraft';
import { forgetInviteVisit } from '../user/inviteVisit';
import { rememberIncompleteWipe } from './incompleteWipe';
import { forgetSignOut, inTurnOfSignOuts, noteSignOut, PURGE_TIMEOUT_MS } from './interruptedSignOut';
import { leaveTo } from './leaveTo';
import { askOtherTabsToLeave } from './otherTabs';
import { teardownServiceWorker } from './teardownServiceWorker';
import { withTimeout } from './withTimeout';

const SIGN_OUT_TIMEOUT_MS = 10_000;
const SERVICE_WORKER_TEARDOWN_TIMEOUT_MS = 5_000;
const WIPE_NOTICE_TIMEOUT_MS = 2_000;

const logger = createLogger('SignOut');

export type SignOutRequest = {
  /** Wipes the user's data from this device. Without it, the data stays until they sign in again. */
  purge?: () => Promise<unknown>;
  trackEvent: TrackEvent;
  destination?: '/auth' | '/account-deleted';
};

const wipe = async (purge: SignOutRequest['purge']) => {
  try {
    if (purge) await withTimeout(purge(), PURGE_TIMEOUT_MS, 'purge');
    return true;
  } catch (error) {
    logger.error("Purging this device's data failed during sign-out; signing out anyway", error);
    return false;
  }
};

const endSession = async (accessToken: string | undefined) => {
  const { auth } = supabase$.peek();
  // There is no stored session any more, so this makes no request, and only notifies the client's listeners.
  await auth.signOut({ scope: 'local' });
  const { error } = accessToken ? await auth.admin.signOut(accessToken, 'local') : { error: null };
  if (error) throw error;
};

const leave = async ({ purge, destination }: Omit<SignOutRequest, 'trackEvent'>) => {
  const userId = effectiveUserId$.peek();
  const accessToken = session$.peek()?.access_token;
  if (userId) {
    // Whoever finishes it wipes the data.
    if (purge) noteSignOut(userId);
    forgetFirstStepsDraft();
  }
  clearAuthStatusOnExplicitSignOut();
  // First of all: as long as the session is stored, any tab could renew it and open the clinic again.
  await forgetSession({ isExpired: false });
  const haveAllTabsLeft = await askOtherTabsToLeave();
  const [isWiped] = await Promise.all([
    wipe(purge),
    withTimeout(endSession(accessToken), SIGN_OUT_TIMEOUT_MS, 'sign-out').catch((error) =>
      logger.error('Sign-out did not complete cleanly; leaving anyway', error),
    ),
  ]);
  queryClient.clear();
  forgetInviteVisit();
  if (userId) await forgetStoredSession(userId);
  try {
    await withTimeout(teardownServiceWorker(), SERVICE_WORKER_TEARDOWN_TIMEOUT_MS, 'SW teardown');
  } catch (error) {
    logger.warn(`service worker teardown failed during sign-out: ${error}`);
  }
  if (!isWiped && destination === '/auth') {
    await withTimeout(rememberIncompleteWipe(), WIPE_NOTICE_TIMEOUT_MS, 'notice').catch(() => {});
  }
  // A token refresh that was running in another tab may have stored the session again.
  if ((await readSessionOnDevice())?.user.id === userId) await forgetSession({ isExpired: false });
  // Otherwise the tab that leaves last, or the next start, wipes once more.
  if (isWiped && haveAllTabsLeft()) forgetSignOut();
};

/**
 * Signs out and leaves nothing of the user on the device, unless the server may lack some of it. It always ends on the
 * destination. Meanwhile no tab renews or accepts a session. If it is interrupted, another tab or the next start
 * finishes it (`interruptedSignOut`).
 */
export const signOutAndPurge = async ({ purge, trackEvent, destination = '/auth' }: SignOutRequest): Promise<void> => {
  // The event comes first, while it still belongs to the user.
  trackEvent('auth:signed_out');
  explicitSignOut$.set(true);
  await inTurnOfSignOuts(() => leave({ purge, destination })).catch((error) =>
    logger.error('Sign-out did not complete cleanly; leaving anyway', error),
  );
  // Only now, after the wipe, which would sign out anybody who signs in before.
  explicitSignOut$.set(false);
  leaveTo(destination);
};
