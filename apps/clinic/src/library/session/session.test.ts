/*
 * Plays the life of a session over three starts of the application against a real test server.
 * `start` loads the modules anew but keeps the device's storage, so whatever a later start knows
 * about the user must have been stored. The steps build on each other and cannot be reordered.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../../server/src/test/startTestServer';

vi.mock('../data/system', async () => {
  const { observable } = await import('@legendapp/state');
  return { system$: observable(null) };
});

let server: TestServer;
// The addresses must be set before `start` first imports the application's modules, which is why
// those are imported there and not at the top.
beforeAll(async () => {
  server = await startTestServer();
  vi.stubEnv('EXPO_PUBLIC_START_ENV', 'build-time');
  vi.stubEnv('EXPO_PUBLIC_SUPABASE_URL', server.url);
  vi.stubEnv('EXPO_PUBLIC_API_URL', server.url);
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await server.stop();
});

/** Starts the application anew on the same device. */
const start = async () => {
  // Taken before the reset and put back after it: this module's storage outlives the restart,
  // while observables and the sign-in client begin afresh.
  const keyValue = await import('#/device/keyValue');
  vi.resetModules();
  vi.doMock('#/device/keyValue', () => keyValue);
  const [{ startSessionChain }, { startAuthStatusDetector }, state, { supabase$ }, { trpc }] = await Promise.all([
    import('./sessionChain'),
    import('../authStatus/authStatusDetector'),
    import('./state'),
    import('./supabase'),
    import('../api/trpc'),
  ]);
  startSessionChain();
  startAuthStatusDetector();
  // Undefined means that the stored session has not been looked up yet; null means that nobody is
  // signed in.
  await vi.waitFor(() => expect(state.session$.peek()).not.toBeUndefined());
  return { ...state, auth: supabase$.peek().auth, trpc };
};

it('keeps a user signed in over restarts without a server, until the owner of the account ends it', async () => {
  const rana = await server.makePerson();
  const session = (await rana.auth.getSession()).data.session;
  const first = await start();
  expect(first.session$.peek()).toBeNull();
  await first.auth.setSession(session as NonNullable<typeof session>);
  expect(first.userId$.peek()).toBe(rana.userId);

  // With the server away, the second start can only know the user from the device.
  await server.pause();
  const second = await start();
  expect(second.userId$.peek()).toBe(rana.userId);
  await server.restart();
  await expect(second.trpc.powersync.credentials.mutate()).resolves.toBeDefined();

  // From another device: "sign out everywhere else".
  server.services.accounts.endSessions(rana.userId);
  await expect(second.trpc.powersync.credentials.mutate()).rejects.toMatchObject({ data: { code: 'UNAUTHORIZED' } });
  // The state may change only after the call has been rejected, hence the wait.
  await vi.waitFor(() => expect(second.session$.peek()).toBeNull());
  expect(second.sessionExpired$.peek()).toBe(true);
  // Another start shows that the ended session is gone from the storage too.
  const third = await start();
  expect(third.session$.peek()).toBeNull();
});
