/*
 * Runs the passkey client against a replaced `fetch` and a mocked device module, so that neither a
 * server nor an authenticator is needed. `service` plays the endpoints and sees each request as
 * method, path and parsed body, while `signedIn` decides whether the client finds an access token.
 * The defaults are set before each test and the mocks are reset after it. The last cases check the
 * translation of device errors on its own.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { passkeys } from '#/device/passkeys';
import { env$ } from '#/library/environment/environment';
import { explainFailure } from '#/library/explainFailure';
import { supabase$ } from '../supabase';
import { makeSession } from '../testSession';
import { getLocalizedPasskeyError } from './getLocalizedPasskeyError';
import { deletePasskey, listPasskeys, registerPasskey, signInWithPasskey } from './passkeyClient';

// Vitest moves this call above the imports, so the client under test receives these functions in
// place of the device's.
vi.mock('#/device/passkeys', () => ({ passkeys: { isSupported: vi.fn(), get: vi.fn(), create: vi.fn() } }));

/**
 * Returning undefined stands for a lost connection.
 */
const service = vi.fn<(method: string, path: string, body: unknown) => Response | undefined>();
/**
 * The body of a Response can be read only once, so each request needs a new one.
 */
const json = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });
/**
 * Only the body is bound: a first argument would become the status. The table below therefore
 * calls it as `() => start()`, since the mock would otherwise pass on the method as the status.
 */
const start = json.bind(null, { challenge_id: 'c1', options: { challenge: 'x', authenticatorSelection: {} } });
const signedIn = (isSignedIn: boolean) =>
  vi.spyOn(supabase$.peek().auth, 'getSession').mockResolvedValue({
    data: { session: isSignedIn ? makeSession('rana') : null },
    error: null,
  } as never);

beforeEach(() => {
  signedIn(true);
  const base = `${env$.peek().supabaseUrl}/auth/v1/passkeys`;
  vi.stubGlobal('fetch', async (url: string, { method, body }: { method: string; body?: string }) => {
    // Cutting off the base leaves the path that the client added, such as `/registration/options`.
    const answer = service(method, url.slice(base.length), body && JSON.parse(body));
    // `fetch` itself rejects with a TypeError when it gets no connection.
    if (!answer) throw new TypeError('fetch failed');
    return answer;
  });
  vi.mocked(passkeys.create).mockResolvedValue({ id: 'made' } as never);
  vi.mocked(passkeys.get).mockResolvedValue({ id: 'used' } as never);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.resetAllMocks();
});

it('registers a passkey, and keeps it when only its name is refused', async () => {
  service.mockImplementation((method, path) => {
    if (path === '/registration/options') {
      // The attachment must be gone from what the device is asked for, while `residentKey` must
      // get through.
      const authenticatorSelection = { authenticatorAttachment: 'platform', residentKey: 'required' };
      return json({ challenge_id: 'c1', options: { challenge: 'x', authenticatorSelection } });
    }
    // Only the naming loses its connection; the verification before it has already succeeded.
    return method === 'PATCH' ? undefined : json({ id: 'p1', friendly_name: 'Device' });
  });
  expect(await registerPasskey('بصمتي')).toEqual({ id: 'p1', friendly_name: 'بصمتي' });
  expect(passkeys.create).toHaveBeenCalledWith({
    challenge: 'x',
    authenticatorSelection: { residentKey: 'required' },
  });
  expect(service).toHaveBeenCalledWith('POST', '/registration/verify', {
    challenge_id: 'c1',
    credential: { id: 'made' },
  });
  expect(service).toHaveBeenLastCalledWith('PATCH', '/p1', { friendly_name: 'بصمتي' });
  // An empty name counts as none, so the service's own name stays.
  expect(await registerPasskey('')).toEqual({ id: 'p1', friendly_name: 'Device' });
});

it.each([
  [
    'the service refuses',
    () => json({ msg: 'محظور' }, 403),
    'فشل تسجيل الدخول بمفتاح المرور، ويمكن إعادة المحاولة. (محظور)',
  ],
  [
    'the service says nothing of use',
    () => new Response('<html>', { status: 500 }),
    'فشل بدء تسجيل الدخول بمفتاح المرور',
  ],
  [
    'there were too many tries',
    () => new Response('{}', { status: 429, headers: { 'retry-after': '90' } }),
    'يرجى إعادة المحاولة بعد دقيقتين.',
  ],
  ['the network is away', () => undefined as never, 'لا يمكن الوصول إلى الخادم'],
  ['the sheet is closed', () => start(), 'تم إلغاء عملية مفتاح المرور'],
])('says why nobody is signed in when %s', async (_, answer, message) => {
  vi.spyOn(console, 'error').mockReturnValue();
  service.mockImplementation(answer);
  // Only the last case gets as far as the device, where null means that the sheet was closed. The
  // others fail at the first request.
  vi.mocked(passkeys.get).mockResolvedValue(null);
  const failure = await signInWithPasskey().catch((error) => explainFailure(error, 'فشل تسجيل الدخول بمفتاح المرور'));
  expect(failure).toContain(message);
  expect(service).toHaveBeenCalledWith('POST', '/authentication/options', {});
});

it('sends no requests for passkeys while nobody is signed in', async () => {
  signedIn(false);
  expect(await listPasskeys()).toEqual([]);
  await expect(registerPasskey('x')).rejects.toThrow('يجب تسجيل الدخول أولاً');
  await expect(deletePasskey('x')).rejects.toThrow('يجب تسجيل الدخول أولاً');
  expect(service).not.toHaveBeenCalled();
});

// The first two cases differ in where the name stands: as the error's `name` it is matched
// exactly, within the message the shorter key `NotSupported` is found first.
it.each([
  [Object.assign(new Error('x'), { name: 'NotSupportedError' }), 'مفاتيح المرور غير مدعومة على هذا الجهاز أو المتصفح'],
  [new Error('NotSupportedError: no'), 'مفاتيح المرور غير مدعومة على هذا الجهاز'],
  [{ name: 'DomErrorSomething' }, 'حدث خطأ أثناء عملية مفتاح المرور. يرجى المحاولة مرة أخرى.'],
  ['thrown text', 'حدث خطأ غير متوقع. يرجى المحاولة مرة أخرى.'],
])('translates the failure %s', (failure, text) => {
  expect(getLocalizedPasskeyError(failure)).toBe(text);
});
