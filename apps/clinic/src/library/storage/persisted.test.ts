/*
 * Writes through one instance of the persistence module and reads through a fresh one, so that
 * values can come from nowhere but the device's stores. Each test begins with a restart.
 */
import { expect, it, vi } from 'vitest';

/** What a restart does: the modules are new, the device's stores are not. */
const restart = async () => {
  // Fetched before the reset and handed to the new modules by the mock; otherwise the stores could
  // be new as well.
  const { openKeyValueStore } = await import('#/device/keyValue');
  vi.resetModules();
  vi.doMock('#/device/keyValue', () => ({ openKeyValueStore }));
  return import('./persisted');
};

// The second row would get its 'a' back if the stored value were merged into the initial one.
it.each<[unknown, unknown]>([
  [[1, 2], []],
  [{ a: true, b: true }, { b: false }],
  ['text', null],
  [true, false],
])('gives back exactly what was kept: %j changed to %j', async (initial, changed) => {
  // Named after the initial value, so that no row reads what another has stored.
  const name = JSON.stringify(initial);
  const before = await restart();
  before.persistedDevice$<unknown>(name, initial).set(() => changed);
  const after = await restart();
  expect(after.persistedDevice$<unknown>(name, initial).peek()).toEqual(changed);
});

it('keeps the users of a device apart', async () => {
  const { persistedUser$ } = await restart();
  persistedUser$('rana', 'density', 'wide').set('narrow');
  expect(persistedUser$('sami', 'density', 'wide').peek()).toBe('wide');
  expect(persistedUser$('rana', 'density', 'wide').peek()).toBe('narrow');
});

it('starts from the initial value when the stored one is damaged', async () => {
  const { deviceStorage, persistedDevice$ } = await restart();
  // Goes past the observable to store text that JSON.parse rejects.
  deviceStorage.set('damaged', '{"half":');
  expect(persistedDevice$('damaged', 'whole').peek()).toBe('whole');
});
