/*
 * Drives `handleAuthEvent` through the shared observables and reads the outcome back from them.
 * The tests start from the same session state, in which rana is signed in, nothing has expired and
 * no sign-out was asked for, and then set what their case needs. The two offline flags are not
 * part of that reset, so they keep what a test has set.
 */
import type { AuthChangeEvent } from '@supabase/auth-js';
import { beforeEach, expect, it } from 'vitest';
import { isOfflineByDefaultEnabled$ } from '../flags/featureFlags';
import { handleAuthEvent } from './handleAuthEvent';
import { isOfflineModeAllowed$ } from './offline';
import { shouldDisableOfflineOnSignOut, shouldEnableOfflineOnSignIn } from './offlineModeRules';
import {
  type AuthSession,
  effectiveUserId$,
  explicitSignOut$,
  lastAuthenticatedUserId$,
  session$,
  sessionExpired$,
} from './state';
import { makeSession } from './testSession';

const rana = makeSession('rana');
/**
 * The same user in another object: `toBe` compares identity and so tells which of the two sessions
 * is held.
 */
const renewed = makeSession('rana', 4_000_000_000);

beforeEach(() => {
  session$.set(rana);
  sessionExpired$.set(false);
  explicitSignOut$.set(false);
  lastAuthenticatedUserId$.set('rana');
});

// After the title come the event, the session it brings and whether the user asked to sign out;
// then the session and the expiry mark expected afterwards.
it.each<[string, AuthChangeEvent, AuthSession | null, boolean, AuthSession | null, boolean]>([
  ['keeps a stored session that can’t be confirmed', 'INITIAL_SESSION', null, false, rana, false],
  ['takes over a renewed session', 'TOKEN_REFRESHED', renewed, false, renewed, false],
  ['only marks a session as expired that the service has ended', 'SIGNED_OUT', null, false, rana, true],
  ['drops the session when the user signs out', 'SIGNED_OUT', null, true, null, false],
])('%s', (_, event, session, isExplicit, expected, isExpired) => {
  explicitSignOut$.set(isExplicit);
  handleAuthEvent(event, session);
  expect(session$.peek()).toBe(expected);
  expect(sessionExpired$.peek()).toBe(isExpired);
});

it('never takes the open database away while the same user signs in again', () => {
  session$.set(null);
  sessionExpired$.set(true);
  // No session is held here, so the owner comes from the last authenticated user. A moment without
  // a user during the sign-in would add a second entry.
  const owners: (string | null)[] = [effectiveUserId$.get()];
  const stop = effectiveUserId$.onChange(({ value }) => owners.push(value));
  handleAuthEvent('SIGNED_IN', renewed);
  stop();
  expect(owners).toEqual(['rana']);
  expect(sessionExpired$.peek()).toBe(false);
});

it('lets a browser work offline only while somebody is signed in', () => {
  isOfflineByDefaultEnabled$.set(true);
  explicitSignOut$.set(true);
  handleAuthEvent('SIGNED_OUT', null);
  expect(isOfflineModeAllowed$.peek()).toBe(false);
  // The mark of the sign-out is still set, so this session is ignored. Once the mark is cleared,
  // the same event allows offline work.
  handleAuthEvent('SIGNED_IN', rana);
  expect(isOfflineModeAllowed$.peek()).toBe(false);
  explicitSignOut$.set(false);
  handleAuthEvent('SIGNED_IN', rana);
  expect(isOfflineModeAllowed$.peek()).toBe(true);
  expect(shouldDisableOfflineOnSignOut('SIGNED_OUT', true, 'android')).toBe(false);
  expect(shouldEnableOfflineOnSignIn('SIGNED_IN', true, true, 'android')).toBe(false);
});
