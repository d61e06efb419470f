import { batch } from '@legendapp/state';
import type { AuthChangeEvent } from '@supabase/auth-js';
import { identity } from '#/device/identity';
import { isOfflineByDefaultEnabled$, resolveOfflineByDefaultEnabled } from '../flags/featureFlags';
import { isOfflineModeAllowed$ } from './offline';
import { shouldDisableOfflineOnSignOut, shouldEnableOfflineOnSignIn } from './offlineModeRules';
import { type AuthSession, explicitSignOut$, session$, sessionExpired$ } from './state';

/** Applies an event of the sign-in client to the application's own state. */
export const handleAuthEvent = (event: AuthChangeEvent, session: AuthSession | null) => {
  const isExplicit = explicitSignOut$.peek();
  const held = session$.peek();
  // A token refresh that was running in any tab when the user signed out must not sign them in again.
  if (isExplicit && session) return;
  // Without network the client cannot confirm the session that was restored from the device.
  if (event === 'INITIAL_SESSION' && !session && held) return;
  if (event === 'SIGNED_OUT' && !isExplicit && held) {
    // The user's identity, database and unsent changes stay until the next sign-in.
    sessionExpired$.set(true);
    return;
  }
  const { platform } = identity;
  if (shouldDisableOfflineOnSignOut(event, isExplicit, platform)) isOfflineModeAllowed$.set(false);
  const isOfflineByDefault = resolveOfflineByDefaultEnabled(isOfflineByDefaultEnabled$.peek());
  if (shouldEnableOfflineOnSignIn(event, !!session, isOfflineByDefault, platform)) isOfflineModeAllowed$.set(true);
  // In one batch: otherwise there would be no user for a moment, and the open database would be closed.
  batch(() => {
    if (session) sessionExpired$.set(false);
    session$.set(session);
  });
};
