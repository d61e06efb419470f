import { type GoTrueClient, isAuthRetryableFetchError } from '@supabase/auth-js';
import { createLogger } from '../logging/createLogger';
import { handleAuthEvent } from './handleAuthEvent';
import { readStoredSession } from './readStoredSession';
import { type AuthSession, session$ } from './state';
import { authStorage } from './supabase';

const logger = createLogger('session');

/** What the service says about the stored session; undefined when it could not be asked. */
const confirmSession = async (client: GoTrueClient): Promise<AuthSession | null | undefined> => {
  try {
    const { data, error } = await client.getSession();
    return data.session ?? (isAuthRetryableFetchError(error) ? undefined : null);
  } catch (error) {
    logger.error('The session could not be confirmed', error);
    return undefined;
  }
};

/**
 * Takes the session from the device at once, so that a user gets into the clinic without a network, then asks
 * the service about it, and follows the client's events from there on. Returns the function that stops this.
 */
export const establishSession = (client: GoTrueClient): (() => void) => {
  let isEnded = false;
  let unsubscribe = () => {};

  const run = async () => {
    const stored = await readStoredSession(client, authStorage);
    if (isEnded) return;
    if (stored) session$.set(stored);
    const held = session$.peek();
    const confirmed = await confirmSession(client);
    if (isEnded) return;
    // The user may have signed out while the service was answering.
    if (session$.peek() === held) session$.set(confirmed === undefined ? stored : confirmed);
    const { subscription } = client.onAuthStateChange(handleAuthEvent).data;
    unsubscribe = () => subscription.unsubscribe();
  };
  void run();

  return () => {
    isEnded = true;
    unsubscribe();
  };
};
