/*
 * Exercises the scoped storage on the device's real key-value module, looking at raw keys beside
 * the public methods, and its error handling on a subclass whose store fails every time. The tests
 * share one store and one environment setting.
 */
import { expect, it } from 'vitest';
import { openKeyValueStore } from '#/device/keyValue';
import { envKey$ } from '../environment/environment';
import { KVStorage } from './KVStorage';
import { KVStorageBase } from './KVStorageBase';

const store = openKeyValueStore('kv');

it('keeps scopes and environments apart', async () => {
  await new KVStorage('authStatus').setItem('last', 'rana');
  // The stored key is scope, environment and key, joined by underscores.
  expect(store.getString('authStatus_production_last')).toBe('rana');
  expect(await new KVStorage('other').getItem('last')).toBeNull();
  envKey$.set('staging');
  expect(await new KVStorage('authStatus').getItem('last')).toBeNull();
  // Put back because the next test writes its raw entry under the production name.
  envKey$.set('production');
});

it('moves what an older version stored without a scope into the first scope that asks', async () => {
  // An empty text counts as a stored value: the takeover stops at null alone, so this entry is
  // moved too.
  store.set('production_token', '');
  expect(await new KVStorage('first').getItem('token')).toBe('');
  expect(store.getString('production_token')).toBeUndefined();
  // The first scope has removed the unscoped entry, so nothing is left to take over.
  expect(await new KVStorage('second').getItem('token')).toBeNull();
  expect(await new KVStorage('first').getItem('token')).toBe('');
});

class BrokenStorage extends KVStorageBase {
  protected getScopedKey = (key: string) => key;
  protected getUnscopedKey = (key: string) => key;
  /**
   * Must stand above the three fields that copy it, as class fields are initialised in order.
   */
  private fail = () => Promise.reject(new Error('disk full'));
  protected getItemRaw = this.fail;
  protected setItemRaw = this.fail;
  protected removeItemRaw = this.fail;
}

it('reads nothing from a broken store, but says when nothing was written', async () => {
  const broken = new BrokenStorage('any');
  expect(await broken.getItem('key')).toBeNull();
  await expect(broken.setItem('key', 'value')).rejects.toThrow('disk full');
  await expect(broken.removeItem('key')).rejects.toThrow('disk full');
});
