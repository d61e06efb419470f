/*
 * Runs sign-out against a network, a wipe or another tab that fails, hangs or comes late, and
 * checks what stays on the device and where the user ends up. Before each test a user is signed
 * in, with a stored session and one cached answer. The tests of an interrupted sign-out leave one
 * hanging or failed, then call startAfterSignOut as the next start would. That later wipe goes
 * through purgeAtStart instead of the purge given to signOutAndPurge, so the two can fail
 * independently.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeTabTracker } from '#/device/tabs/makeTabTracker';
import { TAB_CHANNEL } from '#/device/tabs/TabTracker';
import { env$ } from '../environment/environment';
import { explicitSignOut$, session$, sessionExpired$ } from '../session/state';
import { authStorage, getAuthStorageKey } from '../session/supabase';
import { makeSession } from '../session/testSession';
import { queryClient } from '../signedIn/queryClient';
import { takeIncompleteWipeNotice } from './incompleteWipe';
import { forgetSignOut, startAfterSignOut } from './interruptedSignOut';
import { leaveTo } from './leaveTo';
import { signOutAndPurge } from './signOutAndPurge';

vi.mock('./leaveTo', () => ({ leaveTo: vi.fn() }));
/**
 * Hoisted because the mock factories run before the rest of this module, when an ordinary constant
 * would not exist yet.
 */
const purgeAtStart = vi.hoisted(() => vi.fn(async (_userId: string) => {}));
vi.mock('../data/system', () => ({
  system$: { peek: () => null },
  makeDataSystem: (userId: string) => ({ purge: () => purgeAtStart(userId) }),
}));

/**
 * Fails as fetch does without a network. It also serves as a purge that rejects.
 */
const offline = () => Promise.reject(new TypeError('fetch failed'));
/**
 * Never settles, so only a time limit gets the sign-out past it.
 */
const hanging = () => new Promise<never>(() => {});
const trackEvent = vi.fn();
const storageKey = getAuthStorageKey(env$.peek().supabaseUrl);

beforeEach(async () => {
  // A sign-out left over from an earlier test would otherwise be finished by the next
  // startAfterSignOut.
  forgetSignOut();
  // The sign-in client prints every failed request.
  vi.spyOn(console, 'error').mockReturnValue();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const session = makeSession('rana');
  // The session must be both stored and in the state: leave takes the access token from session$,
  // while the tests check that the stored copy disappears.
  await authStorage.setItem(storageKey, JSON.stringify(session));
  session$.set(session);
  queryClient.setQueryData(['invites'], ['for rana']);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

// Each row gives fetch, the purge and whether a notice is left. A failed request to the server
// leaves none, since only the outcome of the wipe decides that.
it.each([
  ['without a network', offline, async () => {}, false],
  ['when the service never answers', hanging, async () => {}, false],
  ['when the wipe fails', offline, offline, true],
  ['when the wipe never ends', offline, hanging, true],
])('signs out %s', async (_, fetch, purge, leavesNotice) => {
  vi.stubGlobal('fetch', fetch);
  sessionExpired$.set(true);
  const signedOut = signOutAndPurge({ trackEvent, purge });
  // Checked before anything is awaited: the flag must be up as soon as the call returns.
  expect(explicitSignOut$.peek()).toBe(true);
  // Enough even where both hang: the wipe runs beside the ending of the session, which has 10
  // seconds, so their limits do not add up.
  await vi.advanceTimersByTimeAsync(25_000);
  await signedOut;

  expect(leaveTo).toHaveBeenCalledExactlyOnceWith('/auth');
  expect(trackEvent).toHaveBeenCalledExactlyOnceWith('auth:signed_out');
  expect(await authStorage.getItem(storageKey)).toBeNull();
  expect([session$, sessionExpired$, explicitSignOut$].map((state$) => state$.peek())).toEqual([null, false, false]);
  expect(queryClient.getQueryData(['invites'])).toBeUndefined();
  expect(await takeIncompleteWipeNotice()).toBe(leavesNotice);
  // Taking the notice also removes it, so it is shown once.
  expect(await takeIncompleteWipeNotice()).toBe(false);
});

it('says nothing of an unfinished wipe where the account itself is gone', async () => {
  vi.stubGlobal('fetch', offline);
  // The wipe fails here too, but leave records the notice only for the destination '/auth'.
  await signOutAndPurge({ trackEvent, purge: offline, destination: '/account-deleted' });
  expect(leaveTo).toHaveBeenCalledExactlyOnceWith('/account-deleted');
  expect(await takeIncompleteWipeNotice()).toBe(false);
});

it('wipes only when the other tabs have let go of the database', async () => {
  // The other tab answers after a real delay, and nothing in this test advances a fake clock.
  vi.useRealTimers();
  vi.stubGlobal('fetch', offline);
  const steps: string[] = [];
  const otherTab = makeTabTracker({
    channelName: TAB_CHANNEL,
    onChange: () => {},
    onMessage: ({ type }) => {
      if (type !== 'signing-out') return;
      // Leaves 20 ms late, so a wipe that did not wait would come first in the steps.
      setTimeout(() => {
        steps.push('other tab left');
        otherTab.postMessage({ type: 'left' });
      }, 20);
    },
  });
  otherTab.initialize();
  // The tabs must know of each other before the sign-out, or it would have nobody to wait for.
  await vi.waitFor(() => expect(otherTab.hasOtherTabs()).toBe(true));
  await signOutAndPurge({
    trackEvent,
    purge: async () => {
      steps.push('wiped');
    },
  });
  otherTab.cleanup();
  expect(steps.slice(0, 2)).toEqual(['other tab left', 'wiped']);
});

it('finishes at the next start what was cut short, and lets nobody in before', async () => {
  vi.stubGlobal('fetch', hanging);
  // Not awaited, as its wipe hangs. What the next start goes by is the note of the user, which
  // leave makes before its first await.
  void signOutAndPurge({ trackEvent, purge: hanging });
  explicitSignOut$.set(false);
  const startSession = vi.fn();

  // Even a wipe that fails at the start lets the user in afterwards, and leaves the notice.
  purgeAtStart.mockRejectedValueOnce(new Error('The files are in use'));
  startAfterSignOut(startSession);
  expect(startSession).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(startSession).toHaveBeenCalledOnce());
  expect(purgeAtStart).toHaveBeenCalledExactlyOnceWith('rana');
  expect(await authStorage.getItem(storageKey)).toBeNull();
  expect(await takeIncompleteWipeNotice()).toBe(true);

  // Calls startSession before it returns, so the failed wipe holds nobody up a second time.
  startAfterSignOut(startSession);
  expect(startSession).toHaveBeenCalledTimes(2);
});

it('tries a wipe that failed once more at the next start', async () => {
  vi.stubGlobal('fetch', offline);
  // With the wipe failed, leave skips forgetSignOut, and the note stays for the next start.
  await signOutAndPurge({ trackEvent, purge: offline });
  const startSession = vi.fn();
  startAfterSignOut(startSession);
  await vi.waitFor(() => expect(startSession).toHaveBeenCalledOnce());
  expect(purgeAtStart).toHaveBeenCalledExactlyOnceWith('rana');
  // The wipe at the previous start succeeded, so this one has nothing to repeat.
  startAfterSignOut(startSession);
  expect(purgeAtStart).toHaveBeenCalledOnce();
});

it('wipes nothing of a user who has signed in again after a sign-out was cut short', async () => {
  vi.stubGlobal('fetch', hanging);
  startAfterSignOut(() => {});
  void signOutAndPurge({ trackEvent, purge: hanging });
  explicitSignOut$.set(false);
  // The same user is back, so a wipe prompted by the old note would now delete data in use.
  session$.set(makeSession('rana', Date.now() / 1000 + 7200));
  startAfterSignOut(() => {});
  expect(purgeAtStart).not.toHaveBeenCalled();
});
