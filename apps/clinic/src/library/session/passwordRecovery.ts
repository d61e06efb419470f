import { persistedDevice$ } from '../storage/persisted';
import { readTokenClaims } from './readTokenClaims';
import type { AuthSession } from './state';

// Stored: a phone may close the application while the user looks up the second factor's code in another one.
const recoverySessionId$ = persistedDevice$<string | null>('passwordRecoverySession', null);

const idOf = (session: AuthSession | null | undefined) =>
  (session && readTokenClaims(session.access_token).session_id) || null;

/** Marks a session that was opened with the code for a forgotten password, until there is a new password. */
export const startPasswordRecovery = (session: AuthSession | null) => recoverySessionId$.set(idOf(session));
export const endPasswordRecovery = () => recoverySessionId$.set(null);
export const isPasswordRecovery = (session: AuthSession | null | undefined) => {
  const id = idOf(session);
  return id !== null && id === recoverySessionId$.peek();
};
