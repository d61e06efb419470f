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
    onOtherTabsChange: () => {},
  };
};

/** Keeps values until the process ends, as a browser's store does until its tab is closed. */
export const openTabStore = (_name: string): KeyValueStore => {
  const values = new Map<string, string>();
  return {
    getString: (key) => values.get(key),
    set: (key, value) => void values.set(key, value),
    remove: (key) => void values.delete(key),
    onOtherTabsChange: () => {},
  };
};
