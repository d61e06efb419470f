const STORES = ['attachments', 'renditions', 'transfers', 'parts'] as const;
type Store = (typeof STORES)[number];

/** What a page tells the others that it has changed. */
type Notice = { page: string; store: Store; key: string };
const PAGE = globalThis.crypto.randomUUID();

export type UserDatabase = {
  name: string;
  /** Makes a request in a transaction of its own. Resolves with the result once the transaction is complete. */
  run<T>(store: Store, mode: IDBTransactionMode, request: (store: IDBObjectStore) => IDBRequest<T>): Promise<T>;
  announce(store: Store, key: string): void;
  onOtherTabsChange(store: Store, listener: () => void): () => void;
  close(): void;
};

const open = (name: string, onVersionChange: () => void) =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(name, 1);
    request.onupgradeneeded = () => {
      for (const store of STORES) request.result.createObjectStore(store);
    };
    request.onsuccess = () => {
      request.result.onversionchange = onVersionChange;
      resolve(request.result);
    };
    request.onerror = () => reject(request.error);
  });

const settle = <T>(transaction: IDBTransaction, request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error ?? new Error('The browser has given up a change of files'));
  });

/** Once closed, or removed by another tab, it never opens again: what comes late would write again what was wiped. */
export const openUserDatabase = (name: string, onFileChange: (place: string) => void): UserDatabase => {
  const listeners = new Map<Store, Set<() => void>>(STORES.map((store) => [store, new Set()]));
  const channel = new BroadcastChannel(name);
  let connection: Promise<IDBDatabase> | undefined;
  let isClosed = false;

  channel.onmessage = ({ data: { page, store, key } }: MessageEvent<Notice>) => {
    if (page === PAGE) return;
    if (store === 'attachments' || store === 'renditions') onFileChange(`${store}/${key}`);
    for (const listener of [...(listeners.get(store) ?? [])]) listener();
  };

  const close = () => {
    isClosed = true;
    channel.close();
    connection?.then(
      (database) => database.close(),
      () => {},
    );
  };

  const connect = () => {
    if (isClosed) return Promise.reject(new Error('These files are closed'));
    connection ??= open(name, close);
    return connection;
  };

  const run = async <T>(
    store: Store,
    mode: IDBTransactionMode,
    request: (store: IDBObjectStore) => IDBRequest<T>,
    isAgain = false,
  ): Promise<T> => {
    const mine = connect();
    let transaction: IDBTransaction;
    try {
      // A photo that waits for its upload has no other copy: it must outlast a power cut.
      const durability = store === 'attachments' ? 'strict' : 'default';
      transaction = (await mine).transaction(store, mode, { durability });
    } catch (error) {
      // Browsers end connections by themselves, as Safari does to pages in the background.
      if (connection === mine) connection = undefined;
      if (isClosed || isAgain) throw error;
      return run(store, mode, request, true);
    }
    return settle(transaction, request(transaction.objectStore(store)));
  };

  return {
    name,
    run,
    announce: (store, key) => {
      if (!isClosed) channel.postMessage({ page: PAGE, store, key } satisfies Notice);
    },
    onOtherTabsChange: (store, listener) => {
      listeners.get(store)?.add(listener);
      return () => void listeners.get(store)?.delete(listener);
    },
    close,
  };
};

/**
 * Resolves with the number of files that are gone. The database itself can go only once no tab has it open, and a tab
 * that the device has suspended doesn't answer: so it is emptied first, and goes when that tab wakes or ends.
 */
export const removeUserDatabase = async (name: string): Promise<number> => {
  const empty = async () => {
    const database = await open(name, () => {});
    try {
      const transaction = database.transaction(STORES, 'readwrite');
      const counts = (['attachments', 'renditions'] as const).map((store) => transaction.objectStore(store).count());
      for (const store of STORES) transaction.objectStore(store).clear();
      await settle(transaction, transaction.objectStore('parts').count());
      return counts.reduce((sum, { result }) => sum + result, 0);
    } finally {
      database.close();
    }
  };
  const emptied = await empty().then(
    (filesRemoved) => ({ filesRemoved }),
    () => null,
  );
  await new Promise<void>((resolve, reject) => {
    const request = indexedDB.deleteDatabase(name);
    request.onsuccess = () => resolve();
    request.onerror = () => reject(request.error);
    request.onblocked = () => {
      if (emptied) resolve();
    };
  });
  return emptied?.filesRemoved ?? 0;
};
