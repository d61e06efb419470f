import { persistedDevice$ } from '../storage/persisted';
import { readTokenClaims } from './readTokenClaims';
import type { AuthSession } from './state';

// Stored: whoever looks up the second factor's code in another application may find this one started anew.
const recoverySessionId$ = persistedDevice$<string | null>('passwordRecoverySession', null);

const idOf = (session: AuthSession | null | undefined) =>
  (session && readTokenClaims(session.access_token).session_id) || null;

/** The session was opened with the code for a forgotten password, and there is no new password yet. */
export const startPasswordRecovery = (session: AuthSession | null) => recoverySessionId$.set(idOf(session));
export const endPasswordRecovery = () => recoverySessionId$.set(null);
export const isPasswordRecovery = (session: AuthSession | null | undefined) => {
  const id = idOf(session);
  return id !== null && id === recoverySessionId$.peek();
};
