import { createMMKV } from 'react-native-mmkv';
import type { KeyValueStore } from './KeyValueStore';

export type { KeyValueStore };

export const openKeyValueStore = (name: string): KeyValueStore => {
  const store = createMMKV({ id: name });
  return {
    getString: (key) => store.getString(key),
    set: (key, value) => store.set(key, value),
    remove: (key) => {
      store.remove(key);
    },
    subscribe: (key, listener) => {
      const subscription = store.addOnValueChangedListener((changed) => {
        if (changed === key) listener();
      });
      return () => subscription.remove();
    },
  };
};
