import type { KeyValueStore } from './KeyValueStore';

export type { KeyValueStore };

type TextStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

/** Stands in where no browser is, as in a worker; it forgets everything with the process. */
const makeMemoryStorage = (): TextStorage => {
  const values = new Map<string, string>();
  return {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, value),
    removeItem: (key: string) => void values.delete(key),
  };
};

const hasWindow = typeof window !== 'undefined';
const deviceStorage = hasWindow ? window.localStorage : makeMemoryStorage();
const tabStorage = hasWindow ? window.sessionStorage : makeMemoryStorage();

const openStoreIn = (storage: TextStorage, name: string): KeyValueStore => {
  const pathOf = (key: string) => `${name}/${key}`;
  return {
    getString: (key) => storage.getItem(pathOf(key)) ?? undefined,
    set: (key, value) => storage.setItem(pathOf(key), value),
    remove: (key) => storage.removeItem(pathOf(key)),
    onOtherTabsChange: (key, listener) => {
      if (!hasWindow) return;
      window.addEventListener('storage', (event) => {
        if (event.key === pathOf(key)) listener();
      });
    },
  };
};

export const openKeyValueStore = (name: string) => openStoreIn(deviceStorage, name);

/** What a tab keeps for itself as long as it is open, over a reload too. */
export const openTabStore = (name: string) => openStoreIn(tabStorage, name);
