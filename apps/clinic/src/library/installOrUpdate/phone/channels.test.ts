import { expect, it, vi } from 'vitest';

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
  vi.doMock('#/device/updates', () => fake);
  const { channel$, IS_STANDALONE_BUILD, resolveChannel } = await import('./channels');
  channel$.set(chosen);
  expect(resolveChannel()).toBe(expected);
  expect(IS_STANDALONE_BUILD).toBe(builtInChannel.startsWith('standalone'));
});
