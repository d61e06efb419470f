/*
 * Checks the one toast that `openSupport` leaves when no application opens the address or none is
 * set.
 */
import { expect, it, vi } from 'vitest';

it.each([
  ['the e-mail address, if the device has no application to open it', 'help@clinic.example', 'help@clinic.example'],
  ['whom to ask, if there is no address', '', 'من يدير هذا التطبيق'],
])('says %s', async (_, address, said) => {
  // `supportWays` is built while its module loads, so the modules are imported anew after the
  // address is stubbed.
  vi.resetModules();
  vi.stubEnv('EXPO_PUBLIC_SUPPORT_EMAIL', address);
  const { links } = await import('#/device/links');
  const { toasts$ } = await import('../toast');
  const { openSupport } = await import('./openSupport');
  vi.spyOn(links, 'open').mockRejectedValue(new Error('No application for it'));
  await openSupport();
  expect(toasts$.peek().map(({ text }) => text)).toEqual([expect.stringContaining(said)]);
  vi.unstubAllEnvs();
});
