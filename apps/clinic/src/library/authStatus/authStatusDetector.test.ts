/*
 * Runs the real detector, probe and session state against a fake Supabase refresh and a fake sync
 * system. The detector starts once, as the module loads, and its listeners live through the whole
 * run. The tests change observables or call captured callbacks, then count refreshes and
 * reconnections, so the shared state is put back before each of them.
 */
import { type Observable, ObservableHint } from '@legendapp/state';
import { AuthApiError, AuthRefreshDiscardedError, AuthRetryableFetchError } from '@supabase/auth-js';
import { beforeEach, expect, it, vi } from 'vitest';
import { appState } from '#/device/appState';
import * as data from '../data/system';
import { isOfflineModeForced$ } from '../session/offline';
import {
  effectiveUserId$,
  explicitSignOut$,
  lastAuthenticatedUserId$,
  session$,
  sessionExpired$,
  signalAuthFailure,
} from '../session/state';
import { makeSession } from '../session/testSession';
import { KVStorage } from '../storage/KVStorage';
import { startAuthStatusDetector } from './authStatusDetector';
import { clearAuthStatusOnExplicitSignOut } from './lastAuthenticatedUser';

/**
 * `vi.mock` factories are lifted above the imports, and `vi.hoisted` lifts this mock with them, so
 * that it exists whenever the fake client is asked for it.
 */
const refreshSession = vi.hoisted(() => vi.fn());
vi.mock('../session/supabase', () => ({ supabase$: { peek: () => ({ auth: { refreshSession } }) } }));
vi.mock('../data/system', async () => {
  const { observable } = await import('@legendapp/state');
  return { system$: observable(null) };
});
const system$ = data.system$ as unknown as Observable<object | null>;

const rana = makeSession('rana');
const gone = new AuthApiError('Invalid Refresh Token', 400, 'refresh_token_not_found');
const answer = (error: Error | null) =>
  refreshSession.mockResolvedValue({ data: { session: error ? null : rana }, error });

/** Waits for everything that follows from the last step. */
const settle = () => new Promise((resolve) => setTimeout(resolve));

/**
 * The spy has to be in place before the detector starts: it records the callback given to
 * `appState.subscribe`, which `returnToForeground` calls later.
 */
const subscribe = vi.spyOn(appState, 'subscribe');
startAuthStatusDetector();
const returnToForeground = () => subscribe.mock.calls.at(-1)?.[0]('active');

// With `system$` emptied first, clearing the expired flag finds nothing to reconnect. `mockReset`
// follows the session change, so a refresh caused by it isn't counted; it drops the answer as
// well, which is why `answer(null)` comes last.
beforeEach(() => {
  explicitSignOut$.set(false);
  isOfflineModeForced$.set(false);
  system$.set(null);
  sessionExpired$.set(false);
  session$.set(rana);
  refreshSession.mockReset();
  answer(null);
});

it.each([
  ['the refresh token is refused', true, gone],
  ['the network is away', false, new AuthRetryableFetchError('fetch failed', 0)],
  ['another tab was faster', false, new AuthRefreshDiscardedError()],
  ['all is well', false, null],
])('after a refusal, when %s, the session has expired: %s', async (_, expected, error) => {
  answer(error);
  signalAuthFailure();
  await settle();
  expect(refreshSession).toHaveBeenCalledOnce();
  expect(sessionExpired$.peek()).toBe(expected);
});

it('checks the session once for simultaneous refusals, and not at all offline or signed out', async () => {
  // The probe marks itself as running before its first wait, so the second signal is dropped.
  signalAuthFailure();
  signalAuthFailure();
  await settle();
  isOfflineModeForced$.set(true);
  signalAuthFailure();
  isOfflineModeForced$.set(false);
  session$.set(null);
  signalAuthFailure();
  await settle();
  expect(refreshSession).toHaveBeenCalledOnce();
});

it('checks the session when the user returns, but only if it has expired', async () => {
  returnToForeground();
  expect(refreshSession).not.toHaveBeenCalled();
  // This session is overdue, so storing it starts one refresh and the return another. The fake
  // refresh leaves `session$` untouched, which keeps it overdue for the second.
  session$.set(makeSession('rana', 1));
  await settle();
  returnToForeground();
  await settle();
  expect(refreshSession).toHaveBeenCalledTimes(2);
});

const makeSystem = () => {
  const listenToStatusChange = vi.fn<(tell: (status: unknown) => void, signal: AbortSignal) => void>();
  return { initialised: Promise.resolve(), listenToStatusChange, forceReconnect: vi.fn(async () => {}) };
};

it('checks the session once for each download error, and for those of the current user only', async () => {
  const system = makeSystem();
  system$.set(ObservableHint.opaque(system));
  await settle();
  const [tell, signal] = system.listenToStatusChange.mock.calls[0] ?? [];
  tell?.({ dataFlowStatus: {} });
  expect(refreshSession).not.toHaveBeenCalled();
  // A refresh follows a changed message: the first 401 and `closed` make 2, the repeated 401s
  // none. Each round settles, or a refresh still running would swallow the next.
  for (const message of ['401', '401', '401', 'closed']) {
    tell?.({ dataFlowStatus: { downloadError: new Error(message) } });
    await settle();
  }
  expect(refreshSession).toHaveBeenCalledTimes(2);
  system$.set(null);
  expect(signal?.aborted).toBe(true);
});

it('reconnects when the session is back, but never while a sign-out wipes the database', async () => {
  const system = makeSystem();
  system$.set(ObservableHint.opaque(system));
  sessionExpired$.set(true);
  sessionExpired$.set(false);
  expect(system.forceReconnect).toHaveBeenCalledOnce();

  sessionExpired$.set(true);
  // Must precede the clearing of the expired flag: session and system are both present, so this
  // flag alone holds back a second reconnection.
  explicitSignOut$.set(true);
  clearAuthStatusOnExplicitSignOut();
  expect(system.forceReconnect).toHaveBeenCalledOnce();
});

it('leaves the data of the last user open while the session is expired, until a sign-out', async () => {
  session$.set(makeSession('lina'));
  sessionExpired$.set(true);
  session$.set(null);
  expect(effectiveUserId$.peek()).toBe('lina');
  expect(await new KVStorage('authStatus').getItem('lastAuthenticatedUserId')).toBe('lina');
  clearAuthStatusOnExplicitSignOut();
  expect(effectiveUserId$.peek()).toBeNull();
  expect(lastAuthenticatedUserId$.peek()).toBeNull();
  expect(await new KVStorage('authStatus').getItem('lastAuthenticatedUserId')).toBeNull();
});
