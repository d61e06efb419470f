import type { KeyValueStore } from './KeyValueStore';

export type { KeyValueStore };

/** Stands in where no browser is, as in a worker; it forgets everything with the process. */
const makeMemoryStorage = () => {
  const values = new Map<string, string>();
  return {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, value),
    removeItem: (key: string) => void values.delete(key),
  };
};

const storage = typeof window === 'undefined' ? makeMemoryStorage() : window.localStorage;

const listeners = new Map<string, Set<() => void>>();
const tell = (path: string) => {
  for (const listener of [...(listeners.get(path) ?? [])]) listener();
};

export const openKeyValueStore = (name: string): KeyValueStore => {
  const pathOf = (key: string) => `${name}/${key}`;
  return {
    getString: (key) => storage.getItem(pathOf(key)) ?? undefined,
    set: (key, value) => {
      storage.setItem(pathOf(key), value);
      tell(pathOf(key));
    },
    remove: (key) => {
      storage.removeItem(pathOf(key));
      tell(pathOf(key));
    },
    subscribe: (key, listener) => {
      const path = pathOf(key);
      const interested = listeners.get(path) ?? new Set();
      listeners.set(path, interested.add(listener));
      return () => {
        interested.delete(listener);
      };
    },
  };
};
