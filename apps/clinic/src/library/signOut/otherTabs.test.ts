/*
 * Plays the tab in which the user signs out and checks how this one leaves with it: it closes the
 * database, says so, waits for its turn and then takes whatever session the device holds.
 * `otherTab` exchanges the messages, and a stubbed lock holds `waitForSignOut` back until
 * `endSignOut` is called. Whether a note of the sign-out is still stored by then decides if this
 * tab has to finish it.
 */
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { makeTabTracker } from '#/device/tabs/makeTabTracker';
import { TAB_CHANNEL } from '#/device/tabs/TabTracker';
import { env$ } from '../environment/environment';
import { handleAuthEvent } from '../session/handleAuthEvent';
import { explicitSignOut$, session$, sessionExpired$ } from '../session/state';
import { authStorage, getAuthStorageKey } from '../session/supabase';
import { makeSession } from '../session/testSession';
import { forgetSignOut, noteSignOut } from './interruptedSignOut';
import { leaveTo } from './leaveTo';
import { leaveWithOtherTabs } from './otherTabs';

const system = vi.hoisted(() => ({ close: vi.fn(async () => {}), purge: vi.fn(async (_userId: string) => {}) }));
vi.mock('./leaveTo', () => ({ leaveTo: vi.fn() }));
vi.mock('../data/system', () => ({
  system$: { peek: () => system },
  // Passes the user on to the shared mock, so that a test can see whose data is wiped.
  makeDataSystem: (userId: string) => ({ purge: () => system.purge(userId) }),
}));

const storageKey = getAuthStorageKey(env$.peek().supabaseUrl);
/** Releases the lock of the tab in which the user signs out. */
let endSignOut: () => void;
const hasLeft = vi.fn();
const otherTab = makeTabTracker({
  channelName: TAB_CHANNEL,
  onChange: () => {},
  onMessage: ({ type }) => {
    if (type === 'left') hasLeft();
  },
});

beforeAll(leaveWithOtherTabs);
beforeEach(() => {
  // A new promise for each test: one that is already resolved would grant the lock at once.
  const signOut = new Promise<void>((resolve) => {
    endSignOut = resolve;
  });
  vi.stubGlobal('navigator', {
    locks: { request: (_name: string, _options: unknown, work: () => Promise<void>) => signOut.then(work) },
  });
  session$.set(makeSession('rana'));
  otherTab.initialize();
});
afterEach(async () => {
  otherTab.cleanup();
  vi.unstubAllGlobals();
  vi.clearAllMocks();
  // A note left behind would make the next test finish this user's sign-out.
  forgetSignOut();
  await authStorage.removeItem(storageKey);
});

const hearOfSignOut = async () => {
  otherTab.postMessage({ type: 'signing-out' });
  await vi.waitFor(() => expect(hasLeft).toHaveBeenCalledOnce());
  // Needs no waiting: `leave` closes the database before it posts its answer.
  expect(system.close).toHaveBeenCalledOnce();
};

it('closes the database and accepts no session until the sign-out in another tab has ended', async () => {
  noteSignOut('rana');
  await hearOfSignOut();
  // Arrives while this tab still waits for the lock, when a renewed session must not let the user
  // in again.
  handleAuthEvent('TOKEN_REFRESHED', makeSession('rana'));
  // The sign-in client tells its other copies too, without saying why.
  handleAuthEvent('SIGNED_OUT', null);
  expect([session$.peek(), sessionExpired$.peek(), explicitSignOut$.peek()]).toEqual([null, false, true]);
  expect(leaveTo).not.toHaveBeenCalled();

  // The note goes before the lock is released. In the opposite order, this tab could still find it
  // and wipe the data itself.
  forgetSignOut();
  endSignOut();
  await vi.waitFor(() => expect(leaveTo).toHaveBeenCalledExactlyOnceWith('/auth'));
  expect([session$.peek(), explicitSignOut$.peek()]).toEqual([null, false]);
  expect(system.purge).not.toHaveBeenCalled();
});

it('finishes the sign-out of a tab that was closed', async () => {
  noteSignOut('rana');
  // Without its removal, `leave` would read this session after the wipe and sign the user in
  // again.
  await authStorage.setItem(storageKey, JSON.stringify(makeSession('rana')));
  await hearOfSignOut();
  endSignOut();
  await vi.waitFor(() => expect(leaveTo).toHaveBeenCalledOnce());
  expect(system.purge).toHaveBeenCalledExactlyOnceWith('rana');
  expect(await authStorage.getItem(storageKey)).toBeNull();
});

it('lets in a user who has signed in elsewhere by the time this tab hears of the sign-out', async () => {
  // No note is stored, so there is nothing to finish, and the session that `leave` then finds on
  // the device belongs to the next person.
  await authStorage.setItem(storageKey, JSON.stringify(makeSession('huda')));
  await hearOfSignOut();
  endSignOut();
  await vi.waitFor(() => expect(leaveTo).toHaveBeenCalledOnce());
  expect(session$.peek()?.user.id).toBe('huda');
  expect(system.purge).not.toHaveBeenCalled();
});
