/*
 * Checks which channel a build follows and which server it asks for bundles. The channels module
 * reads its settings while it is loaded, so each test resets the modules, prepares the fake and
 * only then imports it.
 */
import { afterEach, expect, it, vi } from 'vitest';

afterEach(() => vi.unstubAllEnvs());

// The build decides the prefix and the choice only the rest, so "play-beta" becomes
// "standalone-beta". An unknown or empty choice means production.
it.each([
  ['standalone-production', 'play-beta', 'standalone-beta'],
  ['play-production', 'standalone-beta', 'play-beta'],
  ['', 'standalone-beta', 'play-beta'],
  ['standalone-beta', 'nightly', 'standalone-production'],
  ['standalone-production', '', 'standalone-production'],
])('a build for "%s" takes "%s" for %s', async (builtInChannel, chosen, expected) => {
  vi.resetModules();
  const fake = await import('./fixtures/fakeUpdates');
  fake.phone.builtInChannel = builtInChannel;
  // Unlike `vi.mock`, `vi.doMock` isn't hoisted, so the import below gets the fake as it was just
  // changed.
  vi.doMock('#/device/updates', () => fake);
  const { channel$, IS_STANDALONE_BUILD, resolveChannel } = await import('./channels');
  channel$.set(chosen);
  expect(resolveChannel()).toBe(expected);
  expect(IS_STANDALONE_BUILD).toBe(builtInChannel.startsWith('standalone'));
});

it('asks the clinic’s own server for new versions, if it was built for one', async () => {
  vi.stubEnv('EXPO_PUBLIC_SERVER', 'https://clinic.example/');
  vi.resetModules();
  const fake = await import('./fixtures/fakeUpdates');
  vi.doMock('#/device/updates', () => fake);
  await import('./channels');
  const baseURL = 'https://clinic.example/hot-updater';
  expect(fake.updates.bundles.start).toHaveBeenCalledWith(expect.objectContaining({ baseURL }));
});
