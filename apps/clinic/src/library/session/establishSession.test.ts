/*
 * Checks which session remains in session$ when the one stored on the device meets the answer of
 * the service. The stored one lies in authStorage under the client's storageKey, and the answer
 * comes from a hand-made getSession. establishSession works in the background and returns only its
 * stop function, so the tests poll. A call of onAuthStateChange shows that the answer has been
 * dealt with, since the subscription comes last.
 */
import { AuthApiError, AuthRetryableFetchError, type GoTrueClient } from '@supabase/auth-js';
import { beforeEach, expect, it, vi } from 'vitest';
import { establishSession } from './establishSession';
import { session$, sessionExpired$ } from './state';
import { authStorage } from './supabase';
import { makeSession } from './testSession';

const rana = makeSession('rana');
/**
 * Counts as "could not be asked", which keeps the stored session, whereas the refusal below counts
 * as an answer and clears it.
 */
const unreachable = new AuthRetryableFetchError('fetch failed', 0);
const refused = new AuthApiError('Invalid Refresh Token', 400, 'refresh_token_not_found');

/** The sign-in client as far as it is asked here. */
const makeClient = (getSession: () => Promise<unknown>) => {
  const unsubscribe = vi.fn();
  const onAuthStateChange = vi.fn(() => ({ data: { subscription: { unsubscribe } } }));
  return { storageKey: 'key', getSession, onAuthStateChange, unsubscribe };
};
const establish = (client: ReturnType<typeof makeClient>) => establishSession(client as unknown as GoTrueClient);

beforeEach(async () => {
  await authStorage.removeItem('key');
  session$.set(undefined);
  sessionExpired$.set(false);
});

it('lets a user in before the service has answered', async () => {
  await authStorage.setItem('key', JSON.stringify(rana));
  establish(makeClient(() => new Promise(() => {})));
  await vi.waitFor(() => expect(session$.peek()).toEqual(rana));
});

it.each([
  ['keeps the stored session without a network', rana, unreachable, rana],
  ['drops one that the service refuses', rana, refused, null],
  ['ignores one that is damaged', { access_token: 'x' }, unreachable, null],
  ['finds nobody signed in without a network', null, unreachable, null],
])('%s', async (_, stored, error, expected) => {
  // For null this stores the text "null" rather than nothing.
  await authStorage.setItem('key', JSON.stringify(stored));
  const client = makeClient(async () => ({ data: { session: null }, error }));
  establish(client);
  await vi.waitFor(() => expect(client.onAuthStateChange).toHaveBeenCalled());
  expect(session$.peek()).toEqual(expected);
  expect(sessionExpired$.peek()).toBe(false);
});

it('does not bring a user back who signed out before the answer came', async () => {
  await authStorage.setItem('key', JSON.stringify(rana));
  let answer: (answer: unknown) => void = () => {};
  const client = makeClient(() => new Promise((resolve) => (answer = resolve)));
  const end = establish(client);
  await vi.waitFor(() => expect(session$.peek()).toEqual(rana));
  // The session held when the question went out was rana's; now it is null, so the late answer is
  // dropped although it names her.
  session$.set(null);
  answer({ data: { session: rana }, error: null });
  await vi.waitFor(() => expect(client.onAuthStateChange).toHaveBeenCalled());
  expect(session$.peek()).toBeNull();
  // Ends it only after the subscription exists; before that there is nothing to unsubscribe.
  end();
  expect(client.unsubscribe).toHaveBeenCalledOnce();
});
