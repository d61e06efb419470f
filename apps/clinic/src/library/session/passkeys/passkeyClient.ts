/*
 * Talks to the passkey endpoints of the sign-in service over HTTP, and to the device through two
 * credential helpers. Signing in and registering follow the same order: fetch options, let the
 * device answer them, then send its credential back with the `challenge_id` that came with the
 * options. Signing in only returns tokens; the client holds no session until they are passed to
 * `setSessionFromPasskeyAuth`.
 */
import { passkeys } from '#/device/passkeys';
import { env$ } from '#/library/environment/environment';
import { tooManyTriesMessage } from '#/library/tooManyTries';
import { UserFacingError } from '#/utils/UserFacingError';
import { createTimeoutFetch, SUPABASE_AUTH_REQUEST_TIMEOUT_MS } from '../deadlines';
import { getAuthErrorMessage, NO_CONNECTION } from '../getAuthErrorMessage';
import { supabase$ } from '../supabase';
import { performCreateCredential, performGetCredential } from './passkeyCredentials';

export type Passkey = { id: string; friendly_name?: string };
type PasskeySession = { access_token: string; refresh_token: string };

const SIGN_IN_FIRST = 'يجب تسجيل الدخول أولاً';

export const isPasskeySupported = (): boolean => passkeys.isSupported();

/**
 * Undefined while nobody is signed in. The client renews an expired session before it answers, so
 * this may need the network.
 */
const accessToken = async () => (await supabase$.peek().auth.getSession()).data.session?.access_token;

const requireAccessToken = async () => {
  const token = await accessToken();
  if (!token) throw new UserFacingError(SIGN_IN_FIRST);
  return token;
};

/**
 * The arrow function looks up `fetch` at each call, so one that was replaced after this module was
 * loaded is used as well.
 */
const timedFetch = createTimeoutFetch((input, init) => fetch(input, init), SUPABASE_AUTH_REQUEST_TIMEOUT_MS);

/**
 * Rejects when no answer arrives. A refusal such as 403 still resolves, so the caller has to check
 * the response.
 */
const send = (method: string, path: string, { token, body }: { token?: string; body?: object } = {}) => {
  const { supabaseUrl, supabaseAnonKey } = env$.peek();
  return timedFetch(`${supabaseUrl}/auth/v1/passkeys${path}`, {
    method,
    headers: {
      apikey: supabaseAnonKey,
      ...((body || method === 'POST') && { 'Content-Type': 'application/json' }),
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: body && JSON.stringify(body),
  }).catch(() => {
    throw new UserFacingError(NO_CONNECTION);
  });
};

/** The service's answer. Throws when it refuses: its own words are technical, and `refusal` is for the user. */
const read = async (response: Response, refusal: string) => {
  // A body that is not JSON becomes null, so an empty reply to a successful deletion does no harm.
  const answer = await response.json().catch(() => null);
  if (response.ok) return answer;
  const reason = answer?.msg || answer?.message;
  // Another status gives false, a missing header 0 and a date NaN: all three skip the next line.
  // With status 429 and "90", the user is told how long to wait.
  const seconds = response.status === 429 && Number(response.headers.get('retry-after'));
  if (seconds) throw new UserFacingError(tooManyTriesMessage(seconds));
  // A plain Error carries the service's reason and leaves the wording for the user to whoever
  // catches it.
  throw reason ? new Error(reason) : new UserFacingError(refusal);
};

export const signInWithPasskey = async (captchaToken?: string): Promise<PasskeySession> => {
  const body = captchaToken ? { gotrue_meta_security: { captcha_token: captchaToken } } : {};
  const start = await send('POST', '/authentication/options', { body });
  const { challenge_id, options } = await read(start, 'فشل بدء تسجيل الدخول بمفتاح المرور');
  const credential = await performGetCredential(options);
  const answer = await send('POST', '/authentication/verify', { body: { challenge_id, credential } });
  return read(answer, 'فشل التحقق من مفتاح المرور');
};

export const setSessionFromPasskeyAuth = async ({ access_token, refresh_token }: PasskeySession) => {
  // The client returns this error instead of throwing it, so it has to be checked here.
  const { error } = await supabase$.peek().auth.setSession({ access_token, refresh_token });
  if (error) throw new UserFacingError(getAuthErrorMessage(error));
};

/**
 * An empty list does not prove that there are no passkeys: it is also the answer when nobody is
 * signed in or the service refuses. A lost connection throws.
 */
export const listPasskeys = async (): Promise<Passkey[]> => {
  const token = await accessToken();
  if (!token) return [];
  const response = await send('GET', '', { token });
  const answer = response.ok ? await response.json().catch(() => null) : null;
  return Array.isArray(answer) ? answer : [];
};

export const deletePasskey = async (id: string) => {
  const token = await requireAccessToken();
  // Encoding keeps the id within one segment of the path.
  await read(await send('DELETE', `/${encodeURIComponent(id)}`, { token }), 'فشل حذف مفتاح المرور');
};

export const registerPasskey = async (name?: string): Promise<Passkey> => {
  // Checked first, so that nobody is asked for a fingerprint in vain; the same token then serves
  // all requests of the registration.
  const token = await requireAccessToken();
  const start = await send('POST', '/registration/options', { token });
  const { challenge_id, options } = await read(start, 'فشل بدء تسجيل مفتاح المرور');
  const credential = await performCreateCredential(options);
  const answer = await send('POST', '/registration/verify', { token, body: { challenge_id, credential } });
  const passkey: Passkey = await read(answer, 'فشل تسجيل مفتاح المرور');
  if (!name) return passkey;
  // The passkey exists even if naming it fails.
  await send('PATCH', `/${encodeURIComponent(passkey.id)}`, { token, body: { friendly_name: name } }).catch(() => {});
  // Reports the requested name without having read the reply to the renaming.
  return { ...passkey, friendly_name: name };
};
