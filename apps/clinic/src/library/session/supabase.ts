import { batch, ObservableHint, observable } from '@legendapp/state';
import { GoTrueClient } from '@supabase/auth-js';
import { identity } from '#/device/identity';
import { sharedTabTracker } from '#/device/tabs';
import { type AppEnvironment, env$ } from '../environment/environment';
import { KVStorage } from '../storage/KVStorage';
import { createTimeoutFetch, SUPABASE_AUTH_REQUEST_TIMEOUT_MS } from './deadlines';
import { readStoredSession } from './readStoredSession';
import { session$, sessionExpired$ } from './state';

/** The sign-in client's only store; each environment keeps a session of its own. */
export const authStorage = new KVStorage('supabase.auth');

const getAuthUrl = (supabaseUrl: string) => `${supabaseUrl}/auth/v1`;

export const getAuthStorageKey = (supabaseUrl: string) => `session-${new URL(supabaseUrl).host}`;

const REVOKED = 'session-revoked';

const holdNoSession = (isExpired: boolean) =>
  batch(() => {
    sessionExpired$.set(isExpired);
    session$.set(null);
  });

/** Removes the session from this device without asking the service. */
export const forgetSession = async ({ isExpired }: { isExpired: boolean }) => {
  holdNoSession(isExpired);
  await authStorage.removeItem(getAuthStorageKey(env$.peek().supabaseUrl));
};

/** The session that is stored on this device, by whichever tab. */
export const readSessionOnDevice = () =>
  readStoredSession({ storageKey: getAuthStorageKey(env$.peek().supabaseUrl) }, authStorage);

const isRevoked = async (response: Response) => {
  if (response.status !== 403) return false;
  const answer: unknown = await response
    .clone()
    .json()
    .catch(() => null);
  return (answer as { code?: unknown } | null)?.code === 'session_revoked';
};

/**
 * Changes two of the service's answers, which the client would misunderstand:
 *
 * - It would compare the time at which a session expires with the device's clock, which may be wrong by hours, and would
 *   renew the session endlessly or never. Without it, the client counts from the answer on.
 * - That a code may not come is told in a success, by which older builds go on to where people enter it. The client would
 *   keep that to itself, so it gets an error.
 */
const correctAnswer = async (response: Response) => {
  const answer = await response
    .clone()
    .json()
    .catch(() => null);
  if (answer?.code === 'codes_run_short') {
    return new Response(JSON.stringify(answer), { status: 429, headers: response.headers });
  }
  if (!answer?.expires_in) return response;
  const { expires_at: _, ...session } = answer;
  return new Response(JSON.stringify(session), response);
};

/**
 * Hides the clinic when the owner ended this device's session from another one: the device may be in a stranger's
 * hands. After any other expiry, the clinic stays open. This is noticed here because the client doesn't report why a
 * renewal was refused.
 */
const fetchUnlessRevoked: typeof fetch = async (input, init) => {
  const response = await fetch(input, init);
  if (await isRevoked(response)) {
    sharedTabTracker.postMessage({ type: REVOKED });
    await forgetSession({ isExpired: true });
  }
  return correctAnswer(response);
};

/**
 * Hides the clinic in this tab when another one noticed that the session was revoked. The sign-in client tells tabs
 * only that the session has ended; that looks like an expiry, after which the clinic stays open.
 */
export const hideWithOtherTabs = () =>
  sharedTabTracker.registerMessageHandler(({ type }) => {
    if (type === REVOKED && session$.peek()) holdNoSession(true);
  });

const createAuthClient = ({ supabaseUrl, supabaseAnonKey }: AppEnvironment) =>
  new GoTrueClient({
    url: getAuthUrl(supabaseUrl),
    headers: {
      Authorization: `Bearer ${supabaseAnonKey}`,
      apikey: supabaseAnonKey,
      'User-Agent': identity.userAgent,
    },
    storageKey: getAuthStorageKey(supabaseUrl),
    storage: authStorage,
    autoRefreshToken: true,
    persistSession: true,
    detectSessionInUrl: false,
    flowType: 'implicit',
    fetch: createTimeoutFetch(fetchUnlessRevoked, SUPABASE_AUTH_REQUEST_TIMEOUT_MS),
  });

// A computed observable may be evaluated again for its second observer, and two clients would disagree about the
// session.
const clients = new Map<string, { auth: GoTrueClient }>();

/** The one client of the sign-in service, that of the active environment. */
export const supabase$ = observable(() => {
  const env = env$.get();
  const client = clients.get(env.name) ?? { auth: createAuthClient(env) };
  clients.set(env.name, client);
  return ObservableHint.opaque(client);
});
