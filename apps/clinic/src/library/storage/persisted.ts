import { type Observable, observable } from '@legendapp/state';
import { type KeyValueStore, openKeyValueStore } from '../../device/keyValue';
import { createLogger } from '../logging/createLogger';

const logger = createLogger('storage');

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
  const value$ = observable<T>(read(store, name, initial));
  value$.onChange(({ value }) => {
    if (value === undefined) store.remove(name);
    else store.set(name, JSON.stringify(value));
  });
  return value$ as Observable<T>;
};

/** An observable that this device remembers. Its value is there at once, and every change is stored at once. */
export const persistedDevice$ = <T>(name: string, initial: T) => persisted$(deviceStorage, name, initial);

/** The same, one value for each user of the device. */
export const persistedUser$ = <T>(userId: string, name: string, initial: T) =>
  persisted$(openKeyValueStore(`user.${userId}`), name, initial);
