/*
 * Supplies the key format and the raw store access that the base class builds on. The environment
 * is read at each call, so a switch takes effect with the next read or write.
 */
import { openKeyValueStore } from '#/device/keyValue';
import { env$ } from '../environment/environment';
import { KVStorageBase } from './KVStorageBase';

const store = openKeyValueStore('kv');

/**
 * Leaves out missing parts: no scope, 'production' and 'token' give 'production_token'.
 */
const join = (...parts: (string | undefined)[]) => parts.filter(Boolean).join('_');

/** The device's asynchronous store. Each environment sees its own entries. */
export class KVStorage extends KVStorageBase {
  protected getScopedKey(key: string) {
    return join(this.scope, env$.peek().name, key);
  }
  protected getUnscopedKey(key: string) {
    return join(env$.peek().name, key);
  }
  protected async getItemRaw(storedKey: string) {
    // Turns just a missing entry into null; an empty text stays as it is.
    return store.getString(storedKey) ?? null;
  }
  protected async setItemRaw(storedKey: string, value: string) {
    store.set(storedKey, value);
  }
  protected async removeItemRaw(storedKey: string) {
    store.remove(storedKey);
  }
}
