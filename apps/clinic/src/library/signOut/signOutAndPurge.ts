import { clearAuthStatusOnExplicitSignOut } from '../authStatus/lastAuthenticatedUser';
import { createLogger } from '../logging/createLogger';
import { effectiveUserId$, explicitSignOut$ } from '../session/state';
import { forgetSession, supabase$ } from '../session/supabase';
import { queryClient } from '../signedIn/queryClient';
import type { TrackEvent } from '../tracking/useTracking';
import { forgetInviteVisit } from '../user/inviteVisit';
import { rememberIncompleteWipe } from './incompleteWipe';
import { forgetSignOut, noteSignOut } from './interruptedSignOut';
import { leaveTo } from './leaveTo';
import { askOtherTabsToLeave } from './otherTabs';
import { teardownServiceWorker } from './teardownServiceWorker';
import { withTimeout } from './withTimeout';

const PURGE_TIMEOUT_MS = 12_000;
const SIGN_OUT_TIMEOUT_MS = 10_000;
const SERVICE_WORKER_TEARDOWN_TIMEOUT_MS = 5_000;
const WIPE_NOTICE_TIMEOUT_MS = 2_000;

const logger = createLogger('SignOut');

export type SignOutRequest = {
  /** Wipes the user's data from this device. */
  purge: () => Promise<unknown>;
  trackEvent: TrackEvent;
  destination?: '/auth' | '/account-deleted';
};

const wipe = async (purge: SignOutRequest['purge']) => {
  try {
    await withTimeout(purge(), PURGE_TIMEOUT_MS, 'purge');
    return true;
  } catch (error) {
    logger.error("Purging this device's data failed during sign-out; signing out anyway", error);
    return false;
  }
};

const finishSignOut = async () => {
  try {
    const signOut = supabase$.peek().auth.signOut({ scope: 'local' });
    const { error } = await withTimeout(signOut, SIGN_OUT_TIMEOUT_MS, 'sign-out');
    if (error) throw error;
  } finally {
    // Without a network the client keeps its session, and the next person would be let in.
    await forgetSession({ isExpired: false });
  }
};

/** Signs out and leaves nothing of the user on the device. It always ends on the destination. */
export const signOutAndPurge = async ({ purge, trackEvent, destination = '/auth' }: SignOutRequest): Promise<void> => {
  // First: it still belongs to the user.
  trackEvent('auth:signed_out');
  explicitSignOut$.set(true);
  const userId = effectiveUserId$.peek();
  if (userId) noteSignOut(userId);
  let isWiped = false;
  try {
    clearAuthStatusOnExplicitSignOut();
    await askOtherTabsToLeave();
    isWiped = await wipe(purge);
    await finishSignOut();
  } catch (error) {
    logger.error('Sign-out did not complete cleanly; leaving anyway', error);
  }
  queryClient.clear();
  forgetInviteVisit();
  // Once more, for a tab that was loaded while the session still lay on the device.
  void askOtherTabsToLeave();
  try {
    await withTimeout(teardownServiceWorker(), SERVICE_WORKER_TEARDOWN_TIMEOUT_MS, 'SW teardown');
  } catch (error) {
    logger.warn(`service worker teardown failed during sign-out: ${error}`);
  }
  if (!isWiped && destination === '/auth') {
    await withTimeout(rememberIncompleteWipe(), WIPE_NOTICE_TIMEOUT_MS, 'notice').catch(() => {});
  }
  // Else the next start tries once more.
  if (isWiped) forgetSignOut();
  // Not before: whoever could sign in by now would be thrown out of it.
  explicitSignOut$.set(false);
  leaveTo(destination);
};
