/*
 * Sends links built from test sessions through processAuthDeepLink and initDeepLinkAuth, while the
 * device, the browser and the Supabase client are mocks. Outcomes are read from the returned
 * result, from how often the user was asked and setSession was called, and from
 * deepLinkAuthPending$. The module under test keeps state between tests: a link equal to the last
 * one gets the old result back, and the launch happens once, so the launch test has to be the
 * first that calls initDeepLinkAuth.
 */
import { AuthApiError } from '@supabase/auth-js';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AuthBrowser } from '#/device/authBrowser/AuthBrowser';
import { forgetProviderPage, noteProviderPage, noteRequestedLink } from './begunSignIn';
import { initDeepLinkAuth, processAuthDeepLink } from './deepLinkAuth';
import { startOAuth } from './startOAuth';
import { deepLinkAuthPending$, session$ } from './state';
import { makeSession } from './testSession';

/**
 * Vitest moves vi.mock above the imports, so what a factory reads at once has to be hoisted as
 * well. The user declines by default: a link that asks gets no further than the question.
 */
const device = vi.hoisted(() => ({
  confirm: vi.fn(async () => false),
  initial: vi.fn(async (): Promise<string | null> => null),
  // Replaced by the listener when the code subscribes. Calling device.open(url) then plays a link
  // that arrives while the application runs.
  open: (_url: string) => {},
}));
const setSession = vi.hoisted(() => vi.fn(async () => ({ error: null as unknown })));
vi.mock('../confirmAsync', () => ({ confirmAsync: device.confirm }));
vi.mock('#/device/links', () => ({
  links: {
    initial: device.initial,
    subscribe: (listener: typeof device.open) => {
      device.open = listener;
    },
  },
}));
/**
 * Needs no hoisting, since the mock reads it only when peek() is called.
 */
const signInWithOAuth = async () => ({ data: { url: 'https://accounts.google.com' }, error: null });
vi.mock('./supabase', () => ({ supabase$: { peek: () => ({ auth: { setSession, signInWithOAuth } }) } }));
const browser = vi.hoisted(() => ({ returnAddress: () => '', open: vi.fn<AuthBrowser['open']>() }));
vi.mock('#/device/authBrowser', () => ({ authBrowser: browser }));

const linkFor = (userId: string) => {
  const { access_token, refresh_token } = makeSession(userId);
  return `quorvelane://auth/callback#access_token=${access_token}&refresh_token=${refresh_token}&type=magiclink`;
};

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so confirm goes on answering false.
  vi.clearAllMocks();
  session$.set(null);
  // With a provider's page noted, a link that meets nobody signed in is completed without a
  // question. Tests about the question take this note away first.
  noteProviderPage();
});
afterEach(() => vi.useRealTimers());

it('signs in only once by a link that is reported twice', async () => {
  const link = linkFor('twice');
  // The second call comes before the first has finished and receives the same promise, hence two
  // equal results from one setSession.
  const results = await Promise.all([processAuthDeepLink(link), processAuthDeepLink(link)]);
  expect(results).toEqual([
    { status: 'session_set', type: 'magiclink' },
    { status: 'session_set', type: 'magiclink' },
  ]);
  expect(setSession).toHaveBeenCalledOnce();
});

// The first two rows lack one or both tokens; the others stop at the error code, which is looked
// at before the tokens. Without a description the code serves as the message, as with otp_expired,
// and the plus sign in "Link+expired" is decoded to a space.
it.each([
  ['quorvelane://patients/7?type=x', { status: 'no_tokens' }],
  ['quorvelane://auth/callback?access_token=only', { status: 'no_tokens' }],
  ['quorvelane://auth/callback#error_code=access_denied&error_description=denied', { status: 'cancelled' }],
  [
    'quorvelane://auth/callback#error_code=otp_expired',
    { status: 'error', error: new AuthApiError('otp_expired', 400, 'otp_expired') },
  ],
  [
    'quorvelane://auth/callback?error_code=x&error_description=Link+expired',
    { status: 'error', error: new AuthApiError('Link expired', 400, 'x') },
  ],
])('signs nobody in by %s', async (url, result) => {
  expect(await processAuthDeepLink(url)).toEqual(result);
  expect(setSession).not.toHaveBeenCalled();
});

it('returns the reason why the service refused a link', async () => {
  const error = new AuthApiError('invalid', 401, 'bad_jwt');
  setSession.mockResolvedValueOnce({ error });
  expect(await processAuthDeepLink(linkFor('refused'))).toEqual({ status: 'error', error });
});

// The numbers are the expected questions and sessions. For sami the one question is declined,
// which leaves 0 sessions.
it.each([
  ['never asks for the same user', 'rana', 'rana', 0, 1],
  ['asks before another user takes over', 'rana', 'sami', 1, 0],
])('%s', async (_, held, sender, questions, sessions) => {
  session$.set(makeSession(held));
  await processAuthDeepLink(linkFor(sender));
  expect(device.confirm).toHaveBeenCalledTimes(questions);
  expect(setSession).toHaveBeenCalledTimes(sessions);
});

it.each([
  ['asks before a link signs in that somebody sent', () => noteRequestedLink('rana@clinic.test'), 'sami', 1],
  ['does not ask somebody who requested the link', () => noteRequestedLink('Rana@Clinic.test'), 'rana', 0],
  ['does not ask somebody who comes back from Google', noteProviderPage, 'rana', 0],
])('%s', async (name, begin, sender, questions) => {
  // Undoes the note from beforeEach, so that begin alone decides whether a question is due.
  forgetProviderPage();
  begin();
  // Each link differs: one that is reported again is not completed again.
  await processAuthDeepLink(`${linkFor(sender)}&case=${name}`);
  expect(device.confirm).toHaveBeenCalledTimes(questions);
  // A declined question means no session, and no question means one: 1 - 1 = 0, 1 - 0 = 1.
  expect(setSession).toHaveBeenCalledTimes(1 - questions);
  // Once: the next link may be anybody's.
  await processAuthDeepLink(`${linkFor(sender)}&again=${name}`);
  // The mocked setSession leaves session$ at null, so the second link also finds nobody signed in,
  // and what begin noted is used up.
  expect(device.confirm).toHaveBeenCalledTimes(questions + 1);
});

it.each<[string, AuthBrowser['open']]>([
  ['closes its window', async () => null],
  [
    'goes back in the browser',
    async (_url, onBack) => {
      onBack?.();
      return 'redirected';
    },
  ],
  ['presses "cancel" there', async () => 'quorvelane://auth/callback#error_code=access_denied'],
])('asks before the next link signs in somebody who opens the page of Google and %s', async (name, open) => {
  browser.open.mockImplementationOnce(open);
  // The note from beforeEach must be gone after each of these endings, or the link for sami would
  // be completed without a question.
  await startOAuth({ provider: 'google', intent: 'sign_in', returnPath: '/auth' });
  await processAuthDeepLink(`${linkFor('sami')}&case=${name}`);
  expect(device.confirm).toHaveBeenCalledOnce();
});

it('asks when the token that names the user has ended: the other one may be anybody’s', async () => {
  session$.set(makeSession('rana'));
  const ended = makeSession('rana', 1);
  // The host does not matter: extractAuthParams looks only at the query and the fragment.
  await processAuthDeepLink(`quorvelane://x#access_token=${ended.access_token}&refresh_token=stolen`);
  expect(device.confirm).toHaveBeenCalledOnce();
  expect(setSession).not.toHaveBeenCalled();
});

it('shows no page while a link signs in, but does not wait for a platform that never answers', async () => {
  // Must precede initDeepLinkAuth, whose timer of 10 seconds would otherwise be a real one.
  vi.useFakeTimers();
  device.initial.mockReturnValueOnce(new Promise(() => {}));
  void initDeepLinkAuth();
  void initDeepLinkAuth();
  expect(device.initial).toHaveBeenCalledOnce();
  expect(deepLinkAuthPending$.peek()).toBe(true);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(deepLinkAuthPending$.peek()).toBe(false);

  device.open(linkFor('late'));
  expect(deepLinkAuthPending$.peek()).toBe(true);
  // Moves no time, but lets the pending promises of the listener run to their end.
  await vi.advanceTimersByTimeAsync(0);
  expect(deepLinkAuthPending$.peek()).toBe(false);
  expect(setSession).toHaveBeenCalledOnce();
});

it.each([
  ['a link to a page', null, 'quorvelane:///patients/7/documents'],
  ['a sign-in link', 'rana', linkFor('rana')],
])('keeps the open clinic in sight while it follows %s', (_, held, link) => {
  void initDeepLinkAuth();
  session$.set(held ? makeSession(held) : null);
  // Comes after initDeepLinkAuth, because a first launch raises the flag itself. The listener
  // would raise it before its first await, so the check can follow device.open directly.
  deepLinkAuthPending$.set(false);
  device.open(link);
  expect(deepLinkAuthPending$.peek()).toBe(false);
});
