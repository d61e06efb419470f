import { AuthApiError } from '@supabase/auth-js';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CaptchaTokens } from './CaptchaTokens';
import { createDecoyDeviceLinkQr, decodeDeviceLinkQr, encodeDeviceLinkQr } from './qr';
import { RequesterLink, type RequesterPhase } from './RequesterLink';
import type { LinkRequestSnapshot, RequesterApi } from './requesterApi';
import { type RequesterAuth, retryAfterSecondsFrom } from './requesterAuth';

vi.mock('../api/trpc', () => ({ trpc: {} }));

const id = 'i'.repeat(16);
const qrSecret = 's'.repeat(128);
const code = `quorvelane-link:1:n:${id}:${qrSecret}`;

it.each([
  [`  ${code}\n`, 'ok'],
  [code.replace(':n:', ':s:'), 'ok'],
  ['', 'foreign'],
  [code.toUpperCase(), 'foreign'],
  [createDecoyDeviceLinkQr(), 'foreign'],
  ['quorvelane-link', 'unsupported'],
  [code.replace(':1:', ':2:'), 'unsupported'],
  ['quorvelane-link:1', 'malformed'],
  [`${code}:`, 'malformed'],
  [`${code}x`, 'malformed'],
  [code.replace(':n:', ':N:'), 'malformed'],
  [code.replace(id, id.slice(1)), 'malformed'],
  [code.replace(id, `${id}+`), 'malformed'],
])('reads the code %j as %s', (text, expected) => {
  const result = decodeDeviceLinkQr(text);
  expect(result.ok ? 'ok' : result.reason).toBe(expected);
  if (result.ok) expect(encodeDeviceLinkQr(result.payload)).toBe(text.trim());
});

const ROTATE_EVERY_MS = 30_000;
const refusal = (name: string) => Object.assign(new Error(name), { data: { code: name } });
const never = () => new Promise<never>(() => {});

/** Runs an attempt against a server that gives these answers to its polls, then none. */
const run = (
  answers: (Partial<LinkRequestSnapshot> | Error)[],
  changes: Partial<RequesterApi & RequesterAuth> = {},
) => {
  const request = { id, qrSecret, expiresAt: '', rotateEveryMs: ROTATE_EVERY_MS, rotationsLeft: 1 };
  const api = {
    createRequest: vi.fn(async () => request),
    rotateRequestCode: vi.fn(async () => ({ ...request, rotationsLeft: 0 })),
    scanInvite: vi.fn(never),
    poll: vi.fn(async () => {
      const answer = answers.shift();
      if (answer instanceof Error) throw answer;
      return answer ? { id, version: 2, state: 'pending', ...answer } : never();
    }),
    armOtpCapture: vi.fn(async () => ({ phone: '963944' })),
    complete: vi.fn(async () => {}),
    cancelRequest: vi.fn(async () => {}),
    ...changes,
  } satisfies RequesterApi;
  const auth = {
    redeem: vi.fn(async () => {}),
    requestPhoneOtp: vi.fn(async () => ({ ok: true as const })),
    ...changes,
  };
  const phases: RequesterPhase[] = [];
  const link = new RequesterLink({
    api,
    auth,
    onChange: (phase) => phases.push(phase),
    createClaim: async () => ({ claimSecret: 'secret', claimHash: 'hash' }),
  });
  void link.showCode();
  return { link, api, auth, names: () => phases.map(({ phase }) => phase), last: () => phases.at(-1) };
};

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const magic = { state: 'ready', credential: { method: 'magiclink' as const, tokenHash: 't' } };
const byPhone = { state: 'ready', credential: { method: 'phone_otp' as const, phone: '1', otp: '2' } };

it('shows a code, waits for the approval, and signs in', async () => {
  const { names, api } = run([{ state: 'scanned' }, magic]);
  await vi.advanceTimersByTimeAsync(0);
  expect(names()).toEqual(['showing_code', 'waiting_for_approval', 'signing_in', 'signed_in']);
  await vi.advanceTimersByTimeAsync(ROTATE_EVERY_MS * 3);
  expect(api.rotateRequestCode).not.toHaveBeenCalled();
  expect(api.cancelRequest).not.toHaveBeenCalled();
});

it('shows its codes in turn, and gives the request up after the last', async () => {
  const { names, api } = run([]);
  await vi.advanceTimersByTimeAsync(ROTATE_EVERY_MS * 2);
  expect(names()).toEqual(['showing_code', 'showing_code', 'code_expired']);
  expect(api.cancelRequest).toHaveBeenCalledOnce();
});

it.each<[string, Parameters<typeof run>, Partial<RequesterPhase>]>([
  ['a request that is gone', [[refusal('NOT_FOUND')]], { phase: 'failed' }],
  [
    'too many attempts',
    [[], { createRequest: async () => Promise.reject(refusal('TOO_MANY_REQUESTS')) }],
    {
      phase: 'failed',
      reason: 'rate_limited',
    },
  ],
  ['five failed polls', [[...Array(5).fill(new Error('away')), magic]], { phase: 'signed_in' }],
  ['six failed polls', [[...Array(6).fill(new Error('away')), magic]], { phase: 'failed', reason: 'error' }],
  ['a refusal by the other device', [[{ state: 'rejected' }]], { phase: 'failed', reason: 'rejected' }],
  [
    'a credential that opens nothing',
    [[magic], { redeem: async () => Promise.reject(new Error('no')) }],
    {
      phase: 'failed',
      message: 'no',
    },
  ],
])('ends rightly after %s', async (_, args, ending) => {
  const { last } = run(...args);
  await vi.advanceTimersByTimeAsync(9000);
  expect(last()).toMatchObject(ending);
});

it('tries a phone code twice, and waits when the service wants it to', async () => {
  const redeem = vi.fn(async () => {}).mockRejectedValueOnce(new Error('late'));
  const refused = { ok: false as const, retryAfterSeconds: 42, message: '' };
  const requestPhoneOtp = vi
    .fn<RequesterAuth['requestPhoneOtp']>(async () => ({ ok: true }))
    .mockResolvedValueOnce(refused);
  const { names, last } = run([{ state: 'awaiting_otp' }, byPhone, byPhone], { redeem, requestPhoneOtp });
  await vi.advanceTimersByTimeAsync(0);
  expect(last()).toEqual({ phase: 'cooling_down', retryAt: Date.now() + 42_000 });
  await vi.advanceTimersByTimeAsync(42_000);
  expect(names().at(-1)).toBe('signed_in');
  expect(requestPhoneOtp).toHaveBeenCalledTimes(3);
});

it('takes its request back when it is stopped, but never while it signs in', async () => {
  const waiting = run([]);
  await vi.advanceTimersByTimeAsync(0);
  waiting.link.stop();
  waiting.link.stop();
  expect(waiting.api.cancelRequest).toHaveBeenCalledOnce();

  let resolve = () => {};
  const redeeming = run([magic], {
    redeem: () =>
      new Promise<void>((done) => {
        resolve = done;
      }),
  });
  await vi.advanceTimersByTimeAsync(0);
  redeeming.link.stop();
  resolve();
  await vi.advanceTimersByTimeAsync(0);
  expect(redeeming.api.cancelRequest).not.toHaveBeenCalled();
  expect(redeeming.last()).toEqual({ phase: 'signed_in' });
});

it('gives each captcha token once, and asks for the next', async () => {
  const tokens = new CaptchaTokens();
  const reset = vi.fn();
  tokens.attach(reset);
  const taken = Promise.all([tokens.take(), tokens.take()]);
  tokens.offer('a');
  tokens.offer('b');
  expect(await taken).toEqual(['a', 'b']);
  expect(reset).toHaveBeenCalledTimes(2);
  const late = tokens.take();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await late).toBeUndefined();
  tokens.offer('c');
  expect(await tokens.take()).toBe('c');
});

it.each([
  ['For security purposes, you can only request this after 42 seconds.', 429, 42],
  ['Too many requests', 429, 60],
  ['after 42 seconds', 400, null],
])('reads from %j with status %i how long to wait', (message, status, seconds) => {
  expect(retryAfterSecondsFrom(new AuthApiError(message, status, undefined))).toBe(seconds);
});
