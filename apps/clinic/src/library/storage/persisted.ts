import { type Observable, observable } from '@legendapp/state';
import { type KeyValueStore, openKeyValueStore, openTabStore } from '#/device/keyValue';
import { createLogger } from '../logging/createLogger';

const logger = createLogger('storage');

/*
 * What the device remembers outside the database, in key-value stores that answer at once: "device" for everybody who
 * uses it, "user.<id>" for one of them, and "kv" for the asynchronous `KVStorage`.
 */

/** For code that waits until stored values can be read. These stores answer at once, so it is resolved already. */
export const storageReady = Promise.resolve();

/** Shared by everybody who uses this device, and by all environments. */
export const deviceStorage = openKeyValueStore('device');

const read = <T>(store: KeyValueStore, name: string, initial: T): T => {
  const text = store.getString(name);
  if (text === undefined) return initial;
  try {
    return JSON.parse(text);
  } catch (error) {
    logger.error(`The stored value of "${name}" cannot be read; its initial value is used`, error);
    return initial;
  }
};

// Not the persistence of the state library: it merges what was stored into the initial value, so that an
// emptied list is full again after a restart.
const persisted$ = <T>(store: KeyValueStore, name: string, initial: T): Observable<T> => {
  const value$ = observable(read(store, name, initial)) as unknown as Observable<unknown>;
  let isFromOtherTab = false;
  // Applied without writing it back: that would undo newer changes of the other tabs.
  store.onOtherTabsChange(name, () => {
    isFromOtherTab = true;
    value$.set(() => read(store, name, initial));
    isFromOtherTab = false;
  });
  value$.onChange(({ value }) => {
    if (isFromOtherTab) return;
    if (value === undefined) store.remove(name);
    else store.set(name, JSON.stringify(value));
  });
  return value$ as unknown as Observable<T>;
};

/** For values that each tab has for itself. A new tab begins with the value that any tab stored last. */
export const openOwnStore = (name: string): KeyValueStore => {
  const tab = openTabStore(name);
  const device = openKeyValueStore(name);
  return {
    getString: (key) => tab.getString(key) ?? device.getString(key),
    set: (key, value) => {
      tab.set(key, value);
      device.set(key, value);
    },
    remove: (key) => {
      tab.remove(key);
      device.remove(key);
    },
    onOtherTabsChange: () => {},
  };
};

/**
 * An observable that this device remembers. Its value is there at once, every change is stored at once, and the
 * browser's other tabs follow, unless the store is each tab's own.
 */
export const persistedDevice$ = <T>(name: string, initial: T, openStore = openKeyValueStore) =>
  persisted$(openStore('device'), name, initial);

/** `persistedDevice$` with one value for each user of the device. */
export const persistedUser$ = <T>(userId: string, name: string, initial: T, openStore = openKeyValueStore) =>
  persisted$(openStore(`user.${userId}`), name, initial);
